#pragma once

#include <cstdint>

namespace ui::input {

class DevicesListener;

/// Asks the platform about its controllers.
class NativeAccessor {
public:
    virtual ~NativeAccessor() = default;

    /// Once a frame. The listener may be null.
    virtual void update(DevicesListener* listener) = 0;
    virtual bool isRealDeviceConnected(uint32_t realDevice) const = 0;
};

/// For a phone, which is itself the one controller.
class IosNativeAccessor final : public NativeAccessor {
public:
    void update(DevicesListener*) override {}
    bool isRealDeviceConnected(uint32_t realDevice) const override { return realDevice == 0; }
};

} // namespace ui::input
