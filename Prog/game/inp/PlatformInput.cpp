/*
 * Adds the touch device before enabling the manager, because enabling reaches only devices already
 * listed.
 */
#include "game/inp/PlatformInput.h"

#include "game/inp/Manager.h"
#include "game/inp/TizenTouchDevice.h"

namespace inp {

PlatformInput::PlatformInput(Manager& manager) {
    manager.createDevice<TizenTouchDevice>();
    manager.enable(true);
}

} // namespace inp
