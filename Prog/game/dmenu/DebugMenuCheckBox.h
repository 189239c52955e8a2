/*
 * Implements a check box as a command whose label shows its state, as in "[V] Sound" or "[ ]
 * Sound".
 */
#pragma once

#include "game/dmenu/TextDebugMenuItem.h"

namespace dmenu {

/// A switch. After each change its handlers get "<command>:enabled" or "<command>:disabled".
class DebugMenuCheckBox final : public DebugMenuCommand {
public:
    DebugMenuCheckBox(char const* name, bool isChecked, char const* command, DebugMenuHandler* handler,
                      font3::BaseFont* font = nullptr)
        : DebugMenuCommand(name, nullptr, command, handler, font), _isChecked(isChecked), _name(name) {
        _updateLabel();
    }

    bool isChecked() const { return _isChecked; }

    void activate() override {
        _isChecked = !_isChecked;
        // Sent after the flip, so a handler that calls `isChecked` sees the new state; the label
        // still shows the old one.
        sendCommand(formatText("%s:%s", getCommand(), _isChecked ? "enabled" : "disabled").c_str());
        _updateLabel();
    }

private:
    void _updateLabel() {
        setText(formatText("[%c] %s", _isChecked ? 'V' : ' ', _name.c_str()).c_str(), nullptr);
    }

    bool _isChecked;
    // The plain name, kept because `setText` replaces the label with the marked one.
    cstl::StringDC<char> const _name;
};

} // namespace dmenu
