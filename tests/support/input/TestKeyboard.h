/*
 * Stands in for a keyboard: a test writes `keys` and `keyFlags`, and the input code reads them
 * through the device interface.
 */
#pragma once

#include "game/inp/Device.h"

#include <array>
#include <string>

namespace support {

/// An active device whose keys the test sets.
class TestKeyboard final : public inp::DeviceBase {
public:
    static constexpr int keyCount = 128;

    explicit TestKeyboard(inp::Manager& manager, char const* name = "Keys")
        : DeviceBase(manager, keyCount), _name(name) {
        activate(true);
    }

    char const* getName() const override { return _name; }
    inp::DeviceType getType() const override { return inp::DeviceType::Keyboard; }
    float const* getKeyValues() const override { return keys.data(); }
    uint32_t getKeyFlags(int) const override { return keyFlags; }
    char const* getKeyName(int code) const override {
        // Code 5 gives "K5". The text lives in `_keyName`, so the pointer holds only until the
        // next call.
        return (_keyName = "K" + std::to_string(code)).c_str();
    }
    void update(uint32_t frameNumber) override { lastFrame = frameNumber; }

    std::array<float, keyCount> keys{};
    uint32_t keyFlags = inp::KeyIsButton;
    uint32_t lastFrame = 0;

private:
    // Not copied, so the caller's string must outlive the device.
    char const* _name;
    mutable std::string _keyName;
};

} // namespace support
