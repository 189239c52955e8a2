#pragma once

#include "platform/ui/Window.h"

namespace Tizen::Ui::Controls {

/// A card in the middle of the screen.
class Popup : public Window {
public:
    Popup();

    result Construct(Graphics::Dimension size);
    /// Builds the popup and its controls from res/forms/<resourceId>.form. On failure, which is logged, it is
    /// empty.
    result Construct(Base::String const& resourceId);

    /// A title takes a strip at the top, away from the client area.
    void SetTitleText(Base::String const& title);
    void SetBackgroundColor(Graphics::Color color);
    Graphics::Rectangle GetClientAreaBounds() const;

private:
    void _paint(platform::Painter& painter) override;
    Graphics::Point _originOf(Control const&) const override { return GetClientAreaBounds().GetTopLeft(); }

    Base::String _title;
    Graphics::Color _background;
};

} // namespace Tizen::Ui::Controls
