/*
 * Keeps one line of text within a limit and competes with other fields for the scene's single
 * keypad. The scene knows the owner, so a field asks it instead of keeping a flag. Typing edits a
 * copy, which goes through `SetText`. `Construct` must precede any text, because the limit starts
 * at 0 and would cut everything off.
 */
#include "platform/controls/EditField.h"

#include "platform/base/Unicode.h"
#include "platform/ui/Look.h"
#include "platform/ui/Scene.h"

namespace Tizen::Ui::Controls {

using namespace Graphics;
using platform::Scene;
namespace look = platform::look;

namespace {

/// At most `length` code units, without splitting a character.
Base::String cutTo(Base::String const& text, int length) {
    // Cutting an "a" and a surrogate pair to 2 units would leave half a pair, so only the "a"
    // stays.
    bool const splitsPair =
        length > 0 && length < text.GetLength() && platform::isLowSurrogate(text.GetUnits()[length]);
    return text.SubString(0, splitsPair ? length - 1 : length);
}

} // namespace

EditField::~EditField() {
    // `ShowKeypad` hands the scene a plain pointer to this field, which must not outlive it.
    Scene::instance().forget(*this);
}

result EditField::Construct(Rectangle const& bounds, EditFieldStyle, InputStyle, EditFieldTitleStyle, bool,
                            int limitLength, GroupStyle) {
    if (limitLength <= 0) {
        return Result::InvalidArgument;
    }
    SetBounds(bounds);
    _limitLength = limitLength;
    return Result::Success;
}

void EditField::SetText(Base::String const& text) {
    _text = cutTo(text, _limitLength);
    _changed();
}

void EditField::ShowKeypad() {
    if (_hasKeypad()) {
        return;
    }
    // The earlier owner closes first, so its listeners hear of that before this field's hear that
    // the keypad will open.
    if (EditField* const other = Scene::instance().keypadOwner()) {
        other->HideKeypad();
    }
    _keypadListeners.notify(&IKeypadEventListener::OnKeypadWillOpen, *this);
    Scene::instance().setKeypadOwner(this);
    _changed();
    _keypadListeners.notify(&IKeypadEventListener::OnKeypadOpened, *this);
}

void EditField::HideKeypad() {
    if (_hasKeypad()) {
        Scene::instance().setKeypadOwner(nullptr);
        _changed();
        _keypadListeners.notify(&IKeypadEventListener::OnKeypadClosed, *this);
    }
}

void EditField::_type(Base::String const& typed) {
    Base::String edited = _text;
    for (char16_t const unit : typed.GetUnits()) {
        if (unit == u'\b') {
            // `cutTo` removes a whole surrogate pair here. On empty text the length is -1, which
            // `SubString` treats as 0.
            edited = cutTo(edited, edited.GetLength() - 1);
        } else if (unit >= u' ') {
            // A pair arrives as two units and is whole again after the second. Other units below
            // the space, such as line breaks, are dropped.
            edited.Append(Base::String(std::u16string(1, unit)));
        }
    }
    // Compares after the cut, so typing at the end of a full field tells no listener.
    if (cutTo(edited, _limitLength) != _text) {
        SetText(edited);
        _textListeners.notify(&ITextEventListener::OnTextValueChanged, *this);
    }
}

void EditField::_pressActionKey() {
    _keypadListeners.notify(&IKeypadEventListener::OnKeypadActionPerformed, *this,
                            KeypadAction(_keypadAction));
}

bool EditField::_hasKeypad() const {
    return Scene::instance().keypadOwner() == this;
}

void EditField::_paint(platform::Painter& painter) {
    // A field too low for any text only serves to have a keypad.
    constexpr int minVisibleHeight = 8;
    if (GetHeight() < minVisibleHeight) {
        return;
    }
    Dimension const corner{look::scaled(10), look::scaled(10)};
    painter.fillRoundRectangle(_area(), corner, Colors::White);
    painter.drawRoundRectangle(_area().Inflated(-1, -1), corner,
                               {_hasKeypad() ? look::accent : look::raised, 3});

    // Low fields get smaller text: a height of 40 allows a size of 24 at most.
    platform::TextStyle const style{.size = std::min(look::scaled(32), GetHeight() * 3 / 5),
                                    .color = Colors::Black};
    Rectangle const inner = _area().Inflated(-look::scaled(14), 0);
    // Positions below count from the corner of `inner`.
    platform::Painter::Inside const inside(painter, inner);
    constexpr int cursorWidth = 2;
    int const textWidth = painter.textWidth(_text, style);
    int const lineHeight = platform::Painter::lineHeight(style);
    // A long text shows its end, where the typing happens.
    Point const start{std::min(0, inner.width - cursorWidth - textWidth), (inner.height - lineHeight) / 2};
    painter.drawTextLine(start, _text, style);
    if (_hasKeypad()) {
        // With an inner width of 300 and a text of 400, `start.x` is -102: the text ends at 298
        // and the cursor takes the last 2.
        painter.fillRectangle({start.x + textWidth, start.y, cursorWidth, lineHeight}, look::accent);
    }
}

void EditField::_onTouch(platform::TouchPhase phase, Point position) {
    if (phase == platform::TouchPhase::Up && _area().Contains(position)) {
        ShowKeypad();
    }
}

} // namespace Tizen::Ui::Controls
