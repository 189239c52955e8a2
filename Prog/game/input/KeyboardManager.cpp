/*
 * Carries the keyboard's three outgoing signals over to the scripts. The constructor connects one
 * free function to each signal, and each function posts its own event. The text is wrapped in a
 * counted message object on the way, while the other two events carry nothing.
 */
#include "game/input/KeyboardManager.h"

#include "game/input/KeyboardSignals.h"
#include "game/input/text/TextMessage.h"
#include "game/net/PostToScripts.h"

namespace input {
namespace {

void sendPressedMessage(KeyboardText text) {
    cstl::RefPtr<TextMessage> const message(new (std::nothrow) TextMessage(std::move(text)));
    net::postToScripts(&net::LuaEventHandler::inputText, message);
}

void hideKeyboardMessage() {
    net::postToScripts(&net::LuaEventHandler::onKeyboardHide);
}

void nameWasRemoved() {
    net::postToScripts(&net::LuaEventHandler::onNameWasRemoved);
}

} // namespace

KeyboardManager::KeyboardManager() {
    onHideKeyboard.connect(hideKeyboardMessage);
    onSendPressed.connect(sendPressedMessage);
    onNameWasRemoved.connect(nameWasRemoved);
}

KeyboardManager::~KeyboardManager() {
    // Mirrors the constructor: a signal left connected would go on posting after the manager is
    // gone.
    onHideKeyboard.disconnect(hideKeyboardMessage);
    onSendPressed.disconnect(sendPressedMessage);
    onNameWasRemoved.disconnect(nameWasRemoved);
}

} // namespace input
