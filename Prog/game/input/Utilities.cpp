/*
 * Reads keys through the input manager, or gives 0 without one, and measures the viewport against
 * the design width: 1024 pixels give 0.5.
 */
#include "game/input/Utilities.h"

#include "game/ap/screen/ScreenCoordinates.h"
#include "game/inp/Manager.h"

namespace input {
namespace {

constexpr float designWidth = 2048;

} // namespace

float getDeviceValue(inp::DeviceType type, int code) {
    inp::Manager const* const manager = inp::Manager::instance();
    return manager ? manager->readKey(type, code) : 0;
}

float getScreenScale() {
    return ap::viewportSize().x / designWidth;
}

} // namespace input
