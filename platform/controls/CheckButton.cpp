/*
 * Keeps the on/off state and paints it as a track with a round knob; a tap flips the state, then
 * reports it.
 */
#include "platform/controls/CheckButton.h"

#include "platform/ui/Look.h"

namespace Tizen::Ui::Controls {

using namespace Graphics;
namespace look = platform::look;

CheckButton::CheckButton() : _accent(look::accent) {}

void CheckButton::SetActionId(int checkedId, int uncheckedId, int) {
    _checkedId = checkedId;
    _uncheckedId = uncheckedId;
}

void CheckButton::SetSelected(bool isSelected) {
    _isSelected = isSelected;
    _changed();
}

void CheckButton::SetAccentColor(Color color) {
    _accent = color;
    _changed();
}

void CheckButton::_paint(platform::Painter& painter) {
    int const margin = look::scaled(30);
    int const height = look::scaled(54);
    int const width = look::scaled(100);
    // With unscaled sizes and a control 720 wide, the track starts at 720 - 30 - 100 = 590. The
    // knob is as wide as the track is high, so it sits at 590 when off and at 590 + 100 - 54 = 636
    // when on.
    Rectangle const track{GetWidth() - margin - width, (GetHeight() - height) / 2, width, height};
    Rectangle const knob{_isSelected ? track.x + width - height : track.x, track.y, height, height};

    _paintBackground(painter, _isPressed() ? look::pressed(GetBackgroundColor()) : GetBackgroundColor(),
                     _bitmap());
    _paintText(painter, {margin, 0, track.x - margin, GetHeight()});
    painter.fillRoundRectangle(track, {height / 2, height / 2}, _isSelected ? _accent : look::raised);
    painter.fillEllipse(knob.Inflated(-look::scaled(6), -look::scaled(6)), look::text);
}

void CheckButton::_onTapped() {
    SetSelected(!_isSelected);
    // Reads the state after the flip, so the id sent is that of the new state.
    _perform(_isSelected ? _checkedId : _uncheckedId);
}

} // namespace Tizen::Ui::Controls
