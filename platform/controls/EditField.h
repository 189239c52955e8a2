#pragma once

#include "platform/ui/Control.h"

namespace Tizen::Ui::Controls {

// There is one look, whatever these say.
enum class EditFieldStyle { Normal = 0 };
enum class InputStyle { Overlay = 1 };
enum class EditFieldTitleStyle { None = 0 };
enum class GroupStyle { Single = 1 };

/// One line of text that the user can edit at its end. While its keypad is open it receives the desktop's
/// keyboard and the event file's `text` and `enter`; the backspace character (U+0008) in typed text deletes.
class EditField : public Control {
public:
    ~EditField() override;

    result Construct(Graphics::Rectangle const& bounds, EditFieldStyle = EditFieldStyle::Normal,
                     InputStyle = InputStyle::Overlay, EditFieldTitleStyle = EditFieldTitleStyle::None,
                     bool hasClearButton = false, int limitLength = 100, GroupStyle = GroupStyle::Single);

    // Text beyond the limit is cut off.
    Base::String const& GetText() const { return _text; }
    int GetTextLength() const { return _text.GetLength(); }
    void SetText(Base::String const& text);
    void InsertTextAtCursorPosition(Base::String const& text) { SetText(_text + text); }
    void Clear() { SetText({}); }

    void SetKeypadAction(KeypadAction action) { _keypadAction = action; }
    /// Both tell the keypad listeners before they return. Tapping the field opens the keypad too.
    void ShowKeypad();
    void HideKeypad();

    void AddTextEventListener(ITextEventListener& listener) { _textListeners.add(listener); }
    void AddKeypadEventListener(IKeypadEventListener& listener) { _keypadListeners.add(listener); }

private:
    friend class platform::Scene;

    void _type(Base::String const& typed);
    void _pressActionKey();
    bool _hasKeypad() const;

    void _paint(platform::Painter& painter) override;
    bool _usesTouches() const override { return true; }
    void _onTouch(platform::TouchPhase phase, Graphics::Point position) override;

    Base::String _text;
    int _limitLength = 0;
    KeypadAction _keypadAction = KeypadAction::Enter;
    platform::ListenerList<ITextEventListener> _textListeners;
    platform::ListenerList<IKeypadEventListener> _keypadListeners;
};

} // namespace Tizen::Ui::Controls
