#include "game/dbg/CheatInput.h"

namespace dbg {
namespace {

constexpr char const* listenerMethod = "onCheatPressed";

} // namespace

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
