#pragma once

#include "cstl/VectorFixArray.h"
#include "game/inp/Device.h"

#include <string>

namespace inp {

/// Keys that must be down together on one device.
struct KeyCombination {
    static constexpr uint32_t maxKeys = 4;

    /// The names of the keys, a keyboard's modifiers first. "???" without keys or a device that has keys.
    std::string getName(char separator) const;

    cstl::VectorFixArray<int, maxKeys> codes;
    DeviceType type = DeviceType::None;
    /// Null for every device of the type.
    Device const* device = nullptr;
    float pressThreshold = 0.4f;
};

/// Whether combinations are read from such a device.
constexpr bool hasCombinations(DeviceType type) {
    return type == DeviceType::Keyboard || type == DeviceType::Mouse || type == DeviceType::Joystick;
}

} // namespace inp
