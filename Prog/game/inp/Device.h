#pragma once

#include <cstdint>

namespace inp {

class Manager;

/// The phone has only keyboards and the touch screen.
enum class DeviceType : uint32_t { Keyboard = 1, Mouse = 2, Joystick = 3, Touch = 4, None = 6 };

/// A source of input, whose state changes only in `update`. The manager owns it. UI thread only.
class Device {
public:
    Device(Device const&) = delete;
    Device& operator=(Device const&) = delete;
    virtual ~Device() = default;

    /// What `Manager::findDevice` knows it by.
    virtual char const* getName() const = 0;
    virtual DeviceType getType() const = 0;

    /// The owner's switch. Nobody reads the keys of an inactive device.
    virtual bool activate(bool on) = 0;
    /// Follows the manager's own switch.
    virtual void enable(bool on) = 0;
    virtual void update(uint32_t frameNumber) = 0;

    /// `codeCount` values, from 0 for a released key to 1 for one that is fully pressed; or null.
    virtual float const* getKeyValues() const = 0;
    /// Bits of `KeyFlag`.
    virtual uint32_t getKeyFlags(int code) const = 0;
    virtual char const* getKeyName(int code) const = 0;

    bool isActive() const { return _isActive; }
    Manager& getManager() const { return _manager; }

    /// 0 for a code that the device doesn't have, and while it is inactive.
    float readKey(int code) const {
        float const* const values = _isActive && code >= 0 && code < codeCount ? getKeyValues() : nullptr;
        return values ? values[code] : 0;
    }

    /// Key codes run from 0 to one less than this.
    int const codeCount;

protected:
    Device(Manager& manager, int codeCount) : codeCount(codeCount), _manager(manager) {}

    bool _isActive = false;

private:
    Manager& _manager;
};

/// What kind of control a key code stands for.
enum KeyFlag : uint32_t {
    KeyIsButton = 1,
    KeyIsAxis = 2,
    /// Its value is a movement, such as a wheel's, and not a position.
    KeyIsRelative = 4,
};

/// What a device is until it says otherwise.
class DeviceBase : public Device {
public:
    char const* getName() const override { return "Unknown device"; }

    bool activate(bool on) override {
        _isActive = on;
        return true;
    }

    void enable(bool) override {}
    void update(uint32_t) override {}
    float const* getKeyValues() const override { return nullptr; }
    uint32_t getKeyFlags(int) const override { return 0; }
    char const* getKeyName(int) const override { return "???"; }

protected:
    using Device::Device;
};

} // namespace inp
