/*
 * Draws one finger hole and turns touches into a single press and a single release for the
 * listener. `_isPressed` ties the two together: the touch handlers flip it and ask for a redraw,
 * and GetDrawRect() reads it to choose the size of the ellipse.
 */
#include "apps/ocarina/NHole.h"

#include "apps/ocarina/NLib.h"

namespace ocarina {

void NHole::SetHoleColor(Color color) {
    _holeColor = color;
    MarkForRedraw();
}

void NHole::SetBackColor(Color color) {
    _backColor = color;
    MarkForRedraw();
}

Rectangle NHole::GetDrawRect() const {
    if (!_isPressed) {
        return _holeRect;
    }
    constexpr float pressScale = 1.3f;
    int const width = static_cast<int>(static_cast<float>(_holeRect.width) * pressScale);
    int const height = static_cast<int>(static_cast<float>(_holeRect.height) * pressScale);
    // Grows the hole about its own centre. A hole 100 wide with its centre at x = 80 becomes 130
    // wide and starts at 80 - 65 = 15.
    return {GetCenter().x - width / 2, GetCenter().y - height / 2, width, height};
}

float NHole::GetDistanceToCenter(Point point) const {
    return NLib::GetDistance(GetCenter(), point);
}

void NHole::DrawHole(Canvas& canvas) const {
    canvas.FillEllipse(_holeColor, GetDrawRect());
}

void NHole::FillBackground(Canvas& canvas) const {
    canvas.FillRectangle(_backColor, {0, 0, GetWidth(), GetHeight()});
}

result NHole::OnInitializing() {
    BaseControl::OnInitializing();
    StartTimer();
    EnableTouch(true);
    return Result::Success;
}

result NHole::OnDraw() {
    BaseControl::OnDraw();
    if (Canvas* const canvas = GetCanvas()) {
        // The background goes first, since it would cover the hole, and it wipes out the larger
        // ellipse after a release.
        FillBackground(*canvas);
        DrawHole(*canvas);
    }
    return Result::Success;
}

void NHole::OnTouchPressed(Control const&, Point const&, TouchEventInfo const& info) {
    // Further fingers change nothing, so `_pointId` stays that of the first.
    if (_isPressed) {
        return;
    }
    _isPressed = true;
    _pointId = static_cast<int>(info.GetPointId());
    MarkForRedraw();
    if (_listener) {
        _listener->OnHolePressed(_index);
    }
}

void NHole::OnTouchReleased(Control const&, Point const&, TouchEventInfo const&) {
    // After the first finger up, the release of any other finger is ignored.
    if (!_isPressed) {
        return;
    }
    _isPressed = false;
    MarkForRedraw();
    if (_listener) {
        _listener->OnHoleReleased(_index);
    }
}

} // namespace ocarina
