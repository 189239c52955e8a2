#pragma once

#include "cstl/StringDC.h"
#include "game/dmenu/DebugMenuHandler.h"
#include "game/dmenu/DebugMenuItem.h"
#include "game/dmenu/Painting.h"

namespace dmenu {

/// A framed label, with a second text at its right end if it has a value. It copies both.
class TextDebugMenuItem : public DebugMenuItemInput, public DebugMenuEventSource {
public:
    /// `value` may be null. A null `font` stands for the default font; another stays the caller's.
    TextDebugMenuItem(char const* label, char const* value, font3::BaseFont* font);

    /// A null value keeps the present one.
    void setText(char const* label, char const* value);
    char const* getText() const override { return _label.c_str(); }
    /// Null when it has none.
    char const* getValueText() const { return _value.data(); }

    math::Vector2 getSize(SizeMode mode) const override;
    void draw(math::Vector2 position) const override;

    bool setFocus() override;
    void clearFocus() override { _isFocused = false; }
    bool isFocused() const override { return _isFocused; }

protected:
    /// Of both sides together.
    static constexpr math::Vector2 margin = {12, 4};

    void drawFrame(math::Vector2 position, math::Vector2 size) const;

private:
    bool _isFocused = false;
    cstl::StringDC<char> _label;
    cstl::StringDC<char> _value;
    MenuFont _font;
};

/// Sends its command to its handlers when it is chosen.
class DebugMenuCommand : public TextDebugMenuItem {
public:
    /// `handler` may be null.
    DebugMenuCommand(char const* label, char const* value, char const* command, DebugMenuHandler* handler,
                     font3::BaseFont* font = nullptr)
        : TextDebugMenuItem(label, value, font), _command(command) {
        addHandler(handler);
    }

    void activate() override { sendActivated(this, getCommand()); }
    char const* getCommand() const { return _command.c_str(); }

private:
    cstl::StringDC<char> _command;
};

} // namespace dmenu
