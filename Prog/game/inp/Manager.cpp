/*
 * Keeps the list of devices and passes activation, enabling and the frame update on to them in the
 * order of their adding. Lookups by name or type walk the same list.
 */
#include "game/inp/Manager.h"

#include "str/CString.h"

#include <cmath>

namespace inp {

Manager::Manager() {
    // The platform part is a member, so its devices have been added by the time this body runs.
    for (auto const& device : _devices) {
        device->activate(true);
    }
}

Manager::~Manager() {
    enable(false);
    while (!_devices.empty()) {
        _devices.front()->activate(false);
        // Taken out first, so that a destructor that looks for devices meets no dying one.
        std::unique_ptr<Device> const device = std::move(_devices.front());
        _devices.erase(_devices.begin());
    }
}

bool Manager::addDevice(Device* device) {
    // With a full list no owner is made for the pointer, so the device stays the caller's.
    return device && _devices.emplace_back(device);
}

Device* Manager::getDevice(int index) const {
    return index >= 0 && index < getDeviceCount() ? _devices[index].get() : nullptr;
}

Device* Manager::findDevice(char const* name) const {
    for (auto const& device : _devices) {
        if (name && str::equalsI(device->getName(), name)) {
            return device.get();
        }
    }
    return nullptr;
}

float Manager::readKey(DeviceType type, int code) const {
    float strongest = 0;
    for (auto const& device : _devices) {
        float const value = type != DeviceType::None && device->getType() == type ? device->readKey(code) : 0;
        // The sign is kept: -0.8 wins over 0.5. On a tie the device that was added first wins.
        if (std::abs(value) > std::abs(strongest)) {
            strongest = value;
        }
    }
    return strongest;
}

void Manager::enable(bool on) {
    // Devices hear only of changes, so a repeated call is harmless.
    if (std::exchange(_isEnabled, on) == on) {
        return;
    }
    for (auto const& device : _devices) {
        device->enable(on);
    }
}

void Manager::update() {
    if (!_isEnabled) {
        return;
    }
    // Raised first, so the first update has number 1.
    ++_frameNumber;
    for (auto const& device : _devices) {
        device->update(_frameNumber);
    }
}

Device* findDevice(char const* name) {
    Manager const* const manager = Manager::instance();
    return manager ? manager->findDevice(name) : nullptr;
}

} // namespace inp
