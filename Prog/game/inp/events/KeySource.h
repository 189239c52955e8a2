#pragma once

#include "game/inp/Manager.h"

namespace inp {

/// Where an event reads its keys: one device, which must outlive it, or all devices of a type.
class KeySource {
public:
    KeySource(Device* device) : _device(device) {}
    KeySource(DeviceType type) : _type(type) {}

    /// Of several devices' values the one that is farthest from 0.
    float readStrongest(Manager const* manager, int code) const {
        if (_device) {
            return _device->readKey(code);
        }
        return manager ? manager->readKey(_type, code) : 0;
    }

    /// Starts from 0, and takes each device's value for which `replaces(value, chosenSoFar)` holds.
    template <class Predicate>
    float readChoosing(Manager const* manager, int code, Predicate replaces) const {
        if (_device || !manager || _type == DeviceType::None) {
            return readStrongest(manager, code);
        }
        float chosen = 0;
        for (auto const& device : manager->getDevices()) {
            if (device->getType() == _type && replaces(device->readKey(code), chosen)) {
                chosen = device->readKey(code);
            }
        }
        return chosen;
    }

private:
    Device* _device = nullptr;
    DeviceType _type = DeviceType::None;
};

} // namespace inp
