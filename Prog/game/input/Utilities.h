#pragma once

#include "game/inp/Device.h"

namespace input {

/// Of this key on all active devices of a type, the value that is farthest from 0. 0 without such a device.
float getDeviceValue(inp::DeviceType type, int code);

/// The viewport's width relative to that of the screens which the game was designed for.
float getScreenScale();

} // namespace input
