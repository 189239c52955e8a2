#pragma once

#include "game/inp/EventGroup.h"
#include "game/ui/input/DevicesListener.h"
#include "game/ui/input/NativeAccessor.h"
#include "game/ui/input/VirtualDeviceMap.h"

#include <array>
#include <memory>

namespace inp {
class EVENT_KEY;
}

namespace ui {

/// Tells which input codes have a value in this frame. Real devices are the platform's controllers; a virtual
/// device is a player, and reads some of them. The phone's only such input is the back key, which comes as
/// `InputCode_Reject` from every real device.
///
/// A setter ignores an id or a code out of range, and a getter answers that there is nothing. UI thread only.
class InputMap {
public:
    static constexpr uint32_t realDeviceCount = 8;
    static constexpr uint32_t virtualDeviceCount = 8;

    InputMap();
    ~InputMap();

    void update(float dt);

    /// The real device that gives the code to this virtual device, or to any; or `noInput`.
    int readInput(int code, uint32_t virtualDevice, int state) const;

    /// Each reads the real device of its own number, as at first.
    void resetVirtualDevicesToDefault();
    void resetVirtualDevicesToNone();
    input::VirtualDeviceMap* getVirtualDevice(uint32_t virtualDevice);
    void setVirtualDeviceAsRealDevice(uint32_t virtualDevice, uint32_t realDevice);
    void swapVirtualDeviceMaps(uint32_t first, uint32_t second);
    /// `RealDeviceId_None` unless it reads exactly one.
    uint32_t getOneRealDeviceByVirtualDevice(uint32_t virtualDevice) const;
    /// `VirtualDeviceId_All` when none reads it.
    uint32_t getFirstVirtualDeviceByRealDevice(uint32_t realDevice) const;

    void enableAllRealDevices() { _isRealDeviceEnabled.fill(true); }
    void setRealDeviceEnabled(uint32_t realDevice, bool enabled);
    bool isRealDeviceEnabled(uint32_t realDevice) const;
    bool isRealDeviceConnected(uint32_t realDevice) const {
        return _accessor->isRealDeviceConnected(realDevice);
    }

    /// The thresholds of the keys behind input codes. The phone has no such keys.
    void setRealDeviceInputCodeSens(int code, uint32_t realDevice, float press, float release);
    void setAllRealDevicesInputCodeSens(int code, float press, float release);
    void setAllRealDevicesAllInputCodesSens(float press, float release);

    /// Not owned; one that is destroyed is forgotten.
    void setDevicesListener(input::DevicesListener* listener) { _devicesListener = listener; }
    input::DevicesListener* getDevicesListener() const { return _devicesListener.get(); }

private:
    /// Forgets what the scripts have set, of which the next ones know nothing.
    void _reset();
    void _onDownKeyEvent() { _isBackKeyPending = true; }

    std::unique_ptr<input::NativeAccessor> _accessor = std::make_unique<input::IosNativeAccessor>();
    cstl::WeakPtr<input::DevicesListener> _devicesListener;
    inp::EVENT_GROUP _eventGroup;
    /// By input code and real device; null where a device has no key for a code.
    std::array<std::array<inp::EVENT_KEY*, realDeviceCount>, InputCode_Count> _keyEvents{};
    std::array<input::VirtualDeviceMap, virtualDeviceCount> _virtualDevices;
    std::array<bool, realDeviceCount> _isRealDeviceEnabled;
    /// A press counts from the next update to the one after it.
    bool _isBackKeyPending = false;
    bool _isBackKeyPressed = false;
};

} // namespace ui
