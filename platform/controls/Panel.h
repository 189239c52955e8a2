#pragma once

#include "platform/ui/Container.h"

namespace Tizen::Ui::Controls {

/// A group of controls, over a colour if it is given one.
class Panel : public Container {
public:
    void SetBackgroundColor(Graphics::Color color);
    void SetCornerRadius(int radius);

protected:
    void _paint(platform::Painter& painter) override;

private:
    Graphics::Color _background = Graphics::Colors::Transparent;
    int _cornerRadius = 0;
};

} // namespace Tizen::Ui::Controls
