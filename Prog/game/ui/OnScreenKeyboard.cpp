/*
 * Passes the events of the platform's keyboard on to Lua callbacks, and skips those that are
 * empty. Scripts share one use of the component, which is given back when their state closes.
 */
#include "game/ui/OnScreenKeyboard.h"

#include "game/ui/TizenOnScreenKeyboardImpl.h"
#include "lua/system/System.h"

namespace ui {

OnScreenKeyboard::OnScreenKeyboard() : _impl(std::make_unique<TizenOnScreenKeyboardImpl>()) {
    _impl->setListener(this);
}

OnScreenKeyboard* OnScreenKeyboard::acquireForScripts() {
    bool const isHeld = isActive() && instance()->_isHeldByScripts;
    // Only the first call takes a use; later ones would otherwise need a release each.
    if (!isHeld && componentInit()) {
        instance()->_isHeldByScripts = true;
        lua::system::stateClosingEvent().connect(_releaseForScripts);
    }
    return instance();
}

void OnScreenKeyboard::_releaseForScripts() {
    // The next state's first call connects it anew.
    lua::system::stateClosingEvent().disconnect(_releaseForScripts);
    // Must precede `componentTerm`, which may destroy the instance.
    instance()->_isHeldByScripts = false;
    componentTerm();
}

void OnScreenKeyboard::show() {
    if (!visible()) {
        _impl->show();
    }
}

void OnScreenKeyboard::hide() {
    if (visible()) {
        _impl->hide();
        onKeyboardClose();
    }
}

void OnScreenKeyboard::onCharAdd(char character) {
    char const text[] = {character, '\0'};
    if (_charAddCallback) {
        _charAddCallback.call(text);
    }
}

void OnScreenKeyboard::onCharDelete() {
    if (_charDeleteCallback) {
        _charDeleteCallback.call();
    }
}

void OnScreenKeyboard::onKeyboardClose() {
    if (_keyboardCloseCallback) {
        _keyboardCloseCallback.call();
    }
}

} // namespace ui
