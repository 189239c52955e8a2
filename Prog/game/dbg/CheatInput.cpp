#include "game/dbg/CheatInput.h"

#include "game/inp/Manager.h"
#include "game/inp/TouchDevice.h"
#include "game/input/Utilities.h"

namespace dbg {
namespace {

constexpr char const* listenerMethod = "onCheatPressed";
/// Not the chat's keyboard, which has no keys to read. The phone has no device of this name.
constexpr char const* keyboardName = "ScreenKeyboard";
constexpr uint32_t fingersForKeyboard = 4;

} // namespace

void CheatInput::update(float) {
    if (!_enabled) {
        return;
    }
    inp::Device* const keyboard = inp::findDevice(keyboardName);
    if (keyboard && inp::currentTouches().size() >= fingersForKeyboard) {
        keyboard->activate(true);
    }
    if (onKeyValue(input::getDeviceValue(inp::DeviceType::Keyboard, cheatKey)) && keyboard) {
        keyboard->activate(false);
    }
}

bool CheatInput::onKeyValue(float value) {
    if (!_enabled) {
        return false;
    }
    bool const wasPressed = std::exchange(_pressed, value > 0);
    if (wasPressed || !_pressed || !_listener.get(listenerMethod)) {
        return false;
    }
    _listener.callMethod(listenerMethod);
    return true;
}

} // namespace dbg
