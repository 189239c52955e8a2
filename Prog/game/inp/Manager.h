#pragma once

#include "crt/Component.h"
#include "cstl/VectorFixArray.h"
#include "game/inp/Device.h"
#include "game/inp/PlatformInput.h"

#include <memory>
#include <span>

namespace inp {

/// Owns the input devices and updates them once a frame. It starts enabled, with an active touch device.
/// The kernel holds it, and readers must cope with its absence. UI thread only.
class Manager final : public crt::Component<Manager> {
public:
    static constexpr char const* componentName = "inp::Manager";
    static constexpr int maxDevices = 10;

    /// Takes the device over. False, with the device still the caller's, when it is null or there is no room.
    bool addDevice(Device* device);

    /// Makes a device from this manager and the arguments, and adds it. Null when there is no room.
    template <class Kind, class... Arguments>
    Kind* createDevice(Arguments&&... arguments) {
        auto device = std::make_unique<Kind>(*this, std::forward<Arguments>(arguments)...);
        return addDevice(device.get()) ? device.release() : nullptr;
    }

    int getDeviceCount() const { return static_cast<int>(_devices.size()); }
    /// Null outside the count.
    Device* getDevice(int index) const;
    /// In the order of their adding.
    std::span<std::unique_ptr<Device> const> getDevices() const { return {_devices.data(), _devices.size()}; }
    /// The first of that name, ignoring ASCII case; or null.
    Device* findDevice(char const* name) const;

    /// Of this key on all active devices of a type, the value that is farthest from 0.
    float readKey(DeviceType type, int code) const;

    /// While it is disabled the devices keep their state, and frames aren't counted.
    void enable(bool on);
    void update();
    uint32_t getFrameNumber() const { return _frameNumber; }

    /// False, writing nothing, without a mouse. Either output may be null.
    bool queryPointer(math::Vector2* position, uint32_t* buttons) const {
        return _platform.queryPointer(position, buttons);
    }

private:
    friend Component;

    Manager();
    ~Manager();

    cstl::VectorFixArray<std::unique_ptr<Device>, maxDevices> _devices;
    bool _isEnabled = false;
    uint32_t _frameNumber = 0;
    /// Last, because it adds devices as it is made.
    PlatformInput _platform{*this};
};

/// `Manager::findDevice`; null also while there is no manager.
Device* findDevice(char const* name);

} // namespace inp
