#pragma once

#include "game/dmenu/TextDebugMenuItem.h"
#include "game/inp/EventGroup.h"
#include "gmp/Handlers.h"

namespace dmenu {

/// A command that is also sent whenever one key goes down while another is held, even if its menu is closed.
class HotkeyDebugMenuCommand final : public DebugMenuCommand, private gmp::HDL_TIMER {
public:
    /// `chordName` is shown as its value.
    HotkeyDebugMenuCommand(char const* label, char const* chordName, char const* command, int key,
                           int modifierKey, DebugMenuHandler* handler, font3::BaseFont* font = nullptr);

    void update(float elapsed);

private:
    void OnTimer(float elapsed) override { update(elapsed); }

    inp::EVENT_GROUP _events;
    inp::EVENT* _chord;
};

} // namespace dmenu
