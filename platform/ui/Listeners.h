#pragma once

#include "platform/graphics/Color.h"
#include "platform/graphics/Geometry.h"

// What controls tell their listeners, always on the UI thread. A control does not own its listeners, which
// must outlive it. A listener may remove the control that is calling it.

namespace Tizen::Ui {

class Control;

class TouchEventInfo {
public:
    TouchEventInfo(unsigned pointId, long long timeStamp) : _pointId(pointId), _timeStamp(timeStamp) {}

    /// The same from a finger's press to its release.
    unsigned GetPointId() const { return _pointId; }
    /// In `SystemTime::GetTicks` milliseconds.
    long long GetTimeStamp() const { return _timeStamp; }

private:
    unsigned _pointId;
    long long _timeStamp;
};

/// Positions are relative to `source`. A finger stays with the control that it came down on. Only pressed,
/// moved and released occur on a desktop: a second tap or a long one is an ordinary press.
class ITouchEventListener {
public:
    virtual ~ITouchEventListener() = default;

    virtual void OnTouchPressed(Control const& /*source*/, Graphics::Point const&, TouchEventInfo const&) {}
    virtual void OnTouchMoved(Control const& /*source*/, Graphics::Point const&, TouchEventInfo const&) {}
    virtual void OnTouchReleased(Control const& /*source*/, Graphics::Point const&, TouchEventInfo const&) {}
    virtual void OnTouchCanceled(Control const& /*source*/, Graphics::Point const&, TouchEventInfo const&) {}
    virtual void OnTouchDoublePressed(Control const& /*source*/, Graphics::Point const&,
                                      TouchEventInfo const&) {}
    virtual void OnTouchLongPressed(Control const& /*source*/, Graphics::Point const&,
                                    TouchEventInfo const&) {}
    virtual void OnTouchFocusIn(Control const& /*source*/, Graphics::Point const&, TouchEventInfo const&) {}
    virtual void OnTouchFocusOut(Control const& /*source*/, Graphics::Point const&, TouchEventInfo const&) {}
};

enum class KeyCode { Back = 157, Menu = 158 };

/// Hardware keys go to the topmost popup alone; without one, to the current form and then to the frame.
class IKeyEventListener {
public:
    virtual ~IKeyEventListener() = default;

    virtual void OnKeyPressed(Control const& /*source*/, KeyCode) {}
    virtual void OnKeyReleased(Control const& /*source*/, KeyCode) {}
    virtual void OnKeyLongPressed(Control const& /*source*/, KeyCode) {}
};

class IActionEventListener {
public:
    virtual ~IActionEventListener() = default;
    virtual void OnActionPerformed(Control const& source, int actionId) = 0;
};

/// Hears of what the user types; not of the program's own changes to the text.
class ITextEventListener {
public:
    virtual ~ITextEventListener() = default;

    virtual void OnTextValueChanged(Control const& source) = 0;
    virtual void OnTextValueChangeCanceled(Control const& /*source*/) {}
};

/// What the keypad's action key says.
enum class KeypadAction { Enter = 0, Send = 3 };

class IKeypadEventListener {
public:
    virtual ~IKeypadEventListener() = default;

    virtual void OnKeypadWillOpen(Control& /*source*/) {}
    virtual void OnKeypadOpened(Control& /*source*/) {}
    virtual void OnKeypadClosed(Control& /*source*/) {}
    virtual void OnKeypadActionPerformed(Control& /*source*/, KeypadAction) {}
};

class IColorChangeEventListener {
public:
    virtual ~IColorChangeEventListener() = default;
    virtual void OnColorChanged(Control const& source, Graphics::Color const& color) = 0;
};

} // namespace Tizen::Ui
