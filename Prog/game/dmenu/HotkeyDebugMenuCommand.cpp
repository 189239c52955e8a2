/*
 * Watches for a chord of two keys and activates the command itself, without any input from a menu.
 * The events have to be updated before the chord is refreshed.
 */
#include "game/dmenu/HotkeyDebugMenuCommand.h"

#include "game/inp/Manager.h"
#include "game/inp/events/EdgeEvents.h"
#include "game/inp/events/KeyEvents.h"
#include "game/inp/events/LogicEvents.h"

namespace dmenu {
namespace {

// The constructor makes four events: two keys, the front and the AND.
constexpr size_t eventCapacity = 4;

} // namespace

HotkeyDebugMenuCommand::HotkeyDebugMenuCommand(char const* label, char const* chordName, char const* command,
                                               int key, int modifierKey, DebugMenuHandler* handler,
                                               font3::BaseFont* font)
    : DebugMenuCommand(label, chordName, command, handler, font),
      _events(inp::Manager::instance(), eventCapacity) {
    // Only this key needs a fresh press; the modifier may have been down for long.
    inp::EVENT* const stroke = new inp::EVENT_SINGLE_FRONT(&_events, inp::createKeyEvent(_events, key));
    _chord = new inp::EVENT_AND(&_events, stroke, inp::createKeyEvent(_events, modifierKey));
}

void HotkeyDebugMenuCommand::update(float elapsed) {
    _events.update(elapsed);
    if (_chord->refresh()) {
        activate();
    }
}

} // namespace dmenu
