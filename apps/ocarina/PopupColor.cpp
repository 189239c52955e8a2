/*
 * Lets the user edit the hole colour and the background colour, and tells the owner whether the
 * choice was confirmed or cancelled. It works on two copies taken from NLib's live settings when
 * the popup is initialised. The picker changes the copy under edit, the buttons and the frame show
 * both, and confirming alone writes them back.
 */
#include "apps/ocarina/PopupColor.h"

#include "apps/ocarina/UserEvents.h"

namespace ocarina {
namespace {

// The ids run from 101 to 104. SetupControls() ties them to the buttons, and OnActionPerformed()
// tells them apart.
enum Action { Confirm = 101, Cancel, EditHoleColor, EditBackColor };

constexpr int redrawPeriod = 60;

void paintButton(Button* button, Color color, Color textColor) {
    // A button missing from the layout is skipped.
    if (button) {
        button->SetColor(color);
        button->SetTextColor(textColor);
    }
}

} // namespace

void PopupColor::Construct(Form* owner) {
    SetOwner(owner);
    Popup::Construct("IDP_POPUP_COLOR");
}

result PopupColor::OnInitializing() {
    BasePopup::OnInitializing();
    NLib::InitScreenMetrics();
    // Copied before SetupControls(), which paints the buttons with these colours.
    _holeColor = NLib::__colorForeground;
    _backColor = NLib::__colorBackground;
    SetupControls();
    StartTimer(redrawPeriod);
    return Result::Success;
}

result PopupColor::OnDraw() {
    constexpr float frameMargin = 0.25f;
    BasePopup::OnDraw();
    if (Canvas* const canvas = GetCanvas()) {
        Button const* const button = _editsBackColor ? _backColorButton : _holeColorButton;
        // The frame surrounds the button of the colour under edit. It is filled with that colour
        // and outlined in the other, so it shows the pair together.
        DrawSelectionFrame(*canvas, NLib::GetInflatedBounds(button, frameMargin), _editedColor(),
                           _editsBackColor ? _holeColor : _backColor);
    }
    return Result::Success;
}

void PopupColor::OnActionPerformed(Control const&, int actionId) {
    switch (actionId) {
    case Confirm:
        SendUserEventToOwner(UserEvent::ColorConfirmed);
        // Cancelling and the back key skip this step, so the live settings keep their colours.
        NLib::__colorForeground = _holeColor;
        NLib::__colorBackground = _backColor;
        break;
    case Cancel:
        SendUserEventToOwner(UserEvent::ColorCancelled);
        break;
    case EditHoleColor:
        SelectHoleColor();
        break;
    case EditBackColor:
        SelectBackColor();
        break;
    }
}

void PopupColor::OnBackKey() {
    SendUserEventToOwner(UserEvent::ColorCancelled);
}

void PopupColor::OnColorChanged(Control const&, Color const& color) {
    // The copy changes first, because the buttons and the frame are painted from it.
    _editedColor() = color;
    UpdateColorButtons();
    MarkForRedraw();
}

void PopupColor::SetupControls() {
    SetLabelTextFromResource("IDS_COLOR", "IDC_LABEL_TITLE");
    SetButtonAction("IDC_BUTTON_CONFIRM", Confirm);
    SetButtonAction("IDC_BUTTON_CANCEL", Cancel);
    _holeColorButton = SetButtonAction("IDC_BUTTON_HOLE_COLOR", EditHoleColor);
    SetButtonTextFromResource("IDS_HOLE_COLOR", "IDC_BUTTON_HOLE_COLOR");
    _backColorButton = SetButtonAction("IDC_BUTTON_BACK_COLOR", EditBackColor);
    SetButtonTextFromResource("IDS_BACK_COLOR", "IDC_BUTTON_BACK_COLOR");
    _picker = GetControl<ColorPicker>("IDC_COLORPICKER", true);
    if (_picker) {
        _picker->AddColorChangeEventListener(*this);
    }
    // Comes last, since it needs both button pointers.
    UpdateColorButtons();
}

void PopupColor::UpdateColorButtons() {
    // Each button wears its own colour and has its text in the other, so one change affects both.
    paintButton(_holeColorButton, _holeColor, _backColor);
    paintButton(_backColorButton, _backColor, _holeColor);
}

void PopupColor::DrawSelectionFrame(Canvas& canvas, Rectangle const& rectangle, Color fill, Color outline) {
    constexpr Dimension fillCorner{10, 10};
    constexpr Dimension outlineCorner{15, 15};
    constexpr int outlineWidth = 7;
    canvas.FillRoundRectangle(fill, rectangle, fillCorner);
    canvas.SetForegroundColor(outline);
    canvas.SetLineWidth(outlineWidth);
    // Half of 7 is 3 in whole numbers, so the outline runs 3 pixels outside the edge of the fill.
    canvas.DrawRoundRectangle(NLib::Inflate(rectangle, outlineWidth / 2), outlineCorner);
}

void PopupColor::_select(bool editsBackColor) {
    // Set before the redraw, as OnDraw() goes by it to choose the button to frame.
    _editsBackColor = editsBackColor;
    if (_picker) {
        // Moves the picker to the colour now under edit, so that it does not go on showing the
        // other one.
        _picker->SetColor(_editedColor());
    }
    MarkForRedraw();
}

} // namespace ocarina
