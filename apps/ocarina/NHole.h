#pragma once

#include "apps/ocarina/BaseControl.h"

namespace ocarina {

class NHoleListener {
public:
    virtual ~NHoleListener() = default;
    virtual void OnHolePressed(int index) = 0;
    virtual void OnHoleReleased(int index) = 0;
};

/// One finger hole: an ellipse that swells while it is covered. The whole control takes the touch; the first
/// finger down covers the hole, and the first one up uncovers it.
class NHole final : public BaseControl {
public:
    void SetIndex(int index) { _index = index; }
    void SetListener(NHoleListener* listener) { _listener = listener; }

    /// The bounds of the uncovered ellipse, within the control.
    void SetHoleRect(Rectangle const& rectangle) { _holeRect = rectangle; }
    void SetHoleColor(Color color);
    void SetBackColor(Color color);

    bool IsPressed() const { return _isPressed; }
    /// Neither redraws nor tells the listener.
    void SetPressed(bool isPressed) { _isPressed = isPressed; }
    /// Of the finger that last covered it.
    int GetPointId() const { return _pointId; }

    Rectangle GetDrawRect() const;
    Point GetCenter() const { return _holeRect.GetCenter(); }
    float GetDistanceToCenter(Point point) const;

    void DrawHole(Canvas& canvas) const;
    void FillBackground(Canvas& canvas) const;

    result OnInitializing() override;
    result OnDraw() override;
    void OnTouchPressed(Control const& source, Point const& position, TouchEventInfo const& info) override;
    void OnTouchReleased(Control const& source, Point const& position, TouchEventInfo const& info) override;

private:
    Rectangle _holeRect{10, 10, 100, 100};
    Color _holeColor{0, 0, 255};
    Color _backColor{64, 64, 64};
    bool _isPressed = false;
    int _pointId = -1;
    int _index = -1;
    NHoleListener* _listener = nullptr;
};

} // namespace ocarina
