/*
 * Answers which real device gives a code in the current frame. A hardware key event only raises a
 * pending flag; `update` turns that into the state of one frame, and `readInput` then looks for an
 * enabled real device, directly or through a virtual device's map. The maps and the enabled flags
 * go back to their defaults whenever the Lua state closes.
 */
#include "game/ui/InputMap.h"

#include "game/inp/events/KeyEvents.h"
#include "lua/system/System.h"
#include "os/tizen/Tackle.h"

namespace ui {
namespace {

constexpr size_t eventCapacity = 5120;

} // namespace

InputMap::InputMap() : _eventGroup(inp::Manager::instance(), eventCapacity) {
    os::tizen::hardwareKeyDownEvent.connect(this, &InputMap::_onDownKeyEvent);
    lua::system::stateClosingEvent().connect(this, &InputMap::_reset);
    // The enabled flags have no initial value of their own, so this must fill them before anything
    // reads them.
    _reset();
}

InputMap::~InputMap() {
    // Both events hold a pointer to this map, and would call into a destroyed object if they
    // stayed connected.
    lua::system::stateClosingEvent().disconnect(this, &InputMap::_reset);
    os::tizen::hardwareKeyDownEvent.disconnect(this, &InputMap::_onDownKeyEvent);
}

void InputMap::_reset() {
    enableAllRealDevices();
    resetVirtualDevicesToDefault();
}

void InputMap::update(float dt) {
    _accessor->update(_devicesListener.get());
    _eventGroup.update(dt);
    // Taking and clearing the flag in one step makes a press last for one update. Two presses
    // between updates count as one.
    _isBackKeyPressed = std::exchange(_isBackKeyPending, false);
}

int InputMap::readInput(int code, uint32_t virtualDevice, int state) const {
    // The back key has no repeat, held or release state here, so a handler with any other
    // `StateCode` gets nothing from it.
    if (!_isBackKeyPressed || code != InputCode_Reject || state != StateCode_SingleFront) {
        return noInput;
    }
    if (virtualDevice == VirtualDeviceId_All) {
        // The lowest enabled number wins: with device 0 disabled and 1 enabled, the answer is 1.
        // With all of them disabled the back key is silent.
        auto const first = std::ranges::find(_isRealDeviceEnabled, true);
        return first != _isRealDeviceEnabled.end() ? static_cast<int>(first - _isRealDeviceEnabled.begin())
                                                   : noInput;
    }
    if (virtualDevice < virtualDeviceCount) {
        for (uint32_t const realDevice : _virtualDevices[virtualDevice].ids()) {
            // An id out of range, such as `RealDeviceId_None`, counts as disabled and is passed
            // over.
            if (isRealDeviceEnabled(realDevice)) {
                return static_cast<int>(realDevice);
            }
        }
    }
    return noInput;
}

void InputMap::resetVirtualDevicesToDefault() {
    for (uint32_t device = 0; device < virtualDeviceCount; ++device) {
        setVirtualDeviceAsRealDevice(device, device);
    }
}

void InputMap::resetVirtualDevicesToNone() {
    for (input::VirtualDeviceMap& map : _virtualDevices) {
        map.clear();
    }
}

input::VirtualDeviceMap* InputMap::getVirtualDevice(uint32_t virtualDevice) {
    return virtualDevice < virtualDeviceCount ? &_virtualDevices[virtualDevice] : nullptr;
}

void InputMap::setVirtualDeviceAsRealDevice(uint32_t virtualDevice, uint32_t realDevice) {
    input::VirtualDeviceMap* const map = getVirtualDevice(virtualDevice);
    // `RealDeviceId_None` is let through although it is out of range, so that a virtual device can
    // be pointed at no real one.
    if (map && (realDevice < realDeviceCount || realDevice == RealDeviceId_None)) {
        // Without this the new device would join the old ones and not replace them.
        map->clear();
        map->add(realDevice);
    }
}

void InputMap::swapVirtualDeviceMaps(uint32_t first, uint32_t second) {
    if (first < virtualDeviceCount && second < virtualDeviceCount) {
        _virtualDevices[first].swapWith(_virtualDevices[second]);
    }
}

uint32_t InputMap::getOneRealDeviceByVirtualDevice(uint32_t virtualDevice) const {
    // The range is tested before the map is indexed, and the size before `front`, which needs an
    // element.
    bool const hasOne = virtualDevice < virtualDeviceCount && _virtualDevices[virtualDevice].size() == 1;
    return hasOne ? _virtualDevices[virtualDevice].ids().front() : RealDeviceId_None;
}

uint32_t InputMap::getFirstVirtualDeviceByRealDevice(uint32_t realDevice) const {
    for (uint32_t device = 0; device < virtualDeviceCount; ++device) {
        // When several virtual devices read the same real one, the lowest number is given.
        if (_virtualDevices[device].has(realDevice)) {
            return device;
        }
    }
    return VirtualDeviceId_All;
}

void InputMap::setRealDeviceEnabled(uint32_t realDevice, bool enabled) {
    if (realDevice < realDeviceCount) {
        _isRealDeviceEnabled[realDevice] = enabled;
    }
}

bool InputMap::isRealDeviceEnabled(uint32_t realDevice) const {
    return realDevice < realDeviceCount && _isRealDeviceEnabled[realDevice];
}

void InputMap::setRealDeviceInputCodeSens(int code, uint32_t realDevice, float press, float release) {
    // The code is signed, so it is checked at both ends before it indexes the table. The last test
    // skips a device that has no key for the code.
    if (code >= 0 && code < InputCode_Count && realDevice < realDeviceCount && _keyEvents[code][realDevice]) {
        _keyEvents[code][realDevice]->setThresholds(press, release);
    }
}

void InputMap::setAllRealDevicesInputCodeSens(int code, float press, float release) {
    for (uint32_t realDevice = 0; realDevice < realDeviceCount; ++realDevice) {
        setRealDeviceInputCodeSens(code, realDevice, press, release);
    }
}

void InputMap::setAllRealDevicesAllInputCodesSens(float press, float release) {
    for (int code = 0; code < InputCode_Count; ++code) {
        setAllRealDevicesInputCodeSens(code, press, release);
    }
}

} // namespace ui
