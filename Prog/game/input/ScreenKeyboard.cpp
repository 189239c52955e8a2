/*
 * Reaches the keyboard through the input manager, which creates the device and later finds it by
 * its name, so callers here never hold it themselves.
 */
#include "game/input/ScreenKeyboard.h"

#include "game/inp/Manager.h"
#include "game/input/TizenExtScreenKeyboardDevice.h"

namespace input {

void createExtScreenKeyboardDevice() {
    if (inp::Manager* const manager = inp::Manager::instance()) {
        manager->createDevice<TizenExtScreenKeyboardDevice>();
    }
}

void enableScreenKeyboard(bool enabled) {
    if (inp::Device* const keyboard = inp::findDevice(screenKeyboardName)) {
        keyboard->activate(enabled);
    }
}

} // namespace input
