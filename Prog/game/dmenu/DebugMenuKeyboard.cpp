/*
 * Turns five keys and a mouse into one `MenuInput`. `poll` advances the key events and `getInput`
 * only reads their states, so `poll` has to run first in each frame.
 */
#include "game/dmenu/DebugMenuKeyboard.h"

#include "game/dmenu/Mouse.h"
#include "game/inp/Manager.h"
#include "game/inp/events/KeyEvents.h"
#include "game/inp/events/TimedEvents.h"

namespace dmenu {
namespace {

constexpr size_t eventCapacity = 15;

} // namespace

DebugMenuKeyboard::DebugMenuKeyboard(float interval, float delay)
    : _events(inp::Manager::instance(), eventCapacity) {
    auto const repeating = [&](KeyCode code) {
        // With a delay of 0.2 and an interval of 0.3, a held key fires again after 0.5 seconds and
        // then every 0.3.
        auto* const event = new inp::EVENT_AUTOREPEAT(&_events, inp::createKeyEvent(_events, code));
        event->firstDelay = delay;
        event->period = interval;
        return event;
    };
    _left = repeating(KeyLeft);
    _right = repeating(KeyRight);
    _up = repeating(KeyUp);
    _down = repeating(KeyDown);
    _confirm = repeating(KeyConfirm);
}

void DebugMenuKeyboard::poll(float elapsed) {
    _events.update(elapsed);
}

MenuInput DebugMenuKeyboard::getInput(Mouse const& mouse) const {
    return {
        .pointer = mouse.getPosition(),
        .isPressed = mouse.getButtons()[0],
        .left = _left->state,
        .right = _right->state,
        .up = _up->state,
        .down = _down->state,
        .confirm = _confirm->state,
    };
}

} // namespace dmenu
