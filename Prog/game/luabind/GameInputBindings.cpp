/*
 * Publishes trails, touch queries and the screen keyboard to Lua under the namespace "input".
 * Trail and touch calls go to the one GameInput object that scripts reach through "instance",
 * while the keyboard entries are free functions. The player name and enter entries emit a signal,
 * so what happens then depends on the slots connected to it.
 */
#include "game/input/GameInput.h"
#include "game/input/KeyboardSignals.h"
#include "game/input/ScreenKeyboard.h"
#include "game/input/text/TextMessage.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;

void registerGameInputBindings(lua_State* state) {
    using input::GameInput;
    Namespace scope(state, "input");

    // The two gesture entries accept the call and do nothing. lockTrail takes an integer and drops
    // it, so lockTrail(0) and lockTrail(3) have the same effect.
    scope.beginClass<GameInput>("GameInput")
        .singleton("instance")
        .method("activateGesture", [](GameInput&) {})
        .method("deactivateGesture", [](GameInput&) {})
        .method<&GameInput::setTrail>("setTrail")
        .method<&GameInput::updateTrail>("updateTrail")
        .method<&GameInput::enableTrail>("enableTrail")
        .method("lockTrail", [](GameInput& self, int /*ignored*/) { self.lockTrail(); })
        .method<&GameInput::unlockTrail>("unlockTrail")
        .method<&GameInput::enableAlphaDying>("enableAlphaDying")
        .method<&GameInput::fastDieTrail>("fastDieTrail")
        .method<&GameInput::getTouchLength>("getTouchLength")
        .method<&GameInput::getCurrentMaxTrailLength>("getCurrentMaxTrailLength")
        .method<&GameInput::isTouchPressed>("isTouchPressed")
        .method<&GameInput::getTouchPos>("getTouchPos")
        .method<&GameInput::isTouchFront>("isTouchFront")
        .method<&GameInput::getTouchFrontPos>("getTouchFrontPos");

    scope
        .function("extractTextMessage", [](input::TextMessage const& message) { return message.text.data(); })
        .function<&input::enableScreenKeyboard>("enableKeyboard")
        .function<NilAllowed>("setPlayerNameToKeyboard",
                              [](unsigned short const* name) { input::setPlayerName.emit(name); })
        .function("setEnterToKeyboard", [] { input::setEnter.emit(); });
}
