#pragma once

#include "platform/ui/Control.h"

namespace Tizen::Ui::Controls {

/// Picks an opaque colour: saturation and brightness in a field, the hue on a bar below it.
class ColorPicker : public Control {
public:
    Graphics::Color GetColor() const;
    /// Tells no listener.
    void SetColor(Graphics::Color color);
    void AddColorChangeEventListener(IColorChangeEventListener& listener) { _listeners.add(listener); }

private:
    Graphics::Rectangle _field() const;
    Graphics::Rectangle _hueBar() const;

    void _paint(platform::Painter& painter) override;
    bool _usesTouches() const override { return true; }
    bool _keepsDrags() const override { return true; }
    void _onTouch(platform::TouchPhase phase, Graphics::Point position) override;

    // Each from 0 to 1.
    double _hue = 0;
    double _saturation = 1;
    double _brightness = 1;
    bool _isDraggingHue = false;
    platform::ListenerList<IColorChangeEventListener> _listeners;
};

} // namespace Tizen::Ui::Controls
