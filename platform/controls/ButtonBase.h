#pragma once

#include "platform/controls/Label.h"

namespace Tizen::Ui::Controls {

/// A label that can be tapped: a finger comes down on it and is lifted on it.
class ButtonBase : public Label {
public:
    void AddActionEventListener(IActionEventListener& listener) { _actionListeners.add(listener); }

protected:
    virtual void _onTapped() = 0;

    bool _isPressed() const { return _hasFinger; }
    void _perform(int actionId);

private:
    bool _usesTouches() const override { return true; }
    void _onTouch(platform::TouchPhase phase, Graphics::Point position) override;
    void _onTouchLost() override;

    platform::ListenerList<IActionEventListener> _actionListeners;
    bool _hasFinger = false;
};

} // namespace Tizen::Ui::Controls
