#pragma once

#include "platform/graphics/Painter.h"
#include "platform/ui/Control.h"

namespace Tizen::Ui::Controls {

/// Text over a colour or a picture. The base of the controls that have a caption.
class Label : public Control {
public:
    Label();

    result Construct(Graphics::Rectangle const& bounds, Base::String const& text = {});

    Base::String const& GetText() const { return _text; }
    void SetText(Base::String const& text);
    platform::TextStyle const& GetTextStyle() const { return _style; }
    void SetTextStyle(platform::TextStyle const& style);
    void SetTextColor(Graphics::Color color);
    void SetTextHorizontalAlignment(Graphics::HorizontalAlignment alignment);

    Graphics::Color GetBackgroundColor() const { return _backgroundColor; }
    void SetBackgroundColor(Graphics::Color color);
    /// Stretched over the control.
    void SetBackgroundBitmap(Graphics::Bitmap const& bitmap);
    void SetCornerRadius(int radius);

protected:
    void _paint(platform::Painter& painter) override;
    /// The bitmap if there is one, and otherwise the colour.
    void _paintBackground(platform::Painter& painter, Graphics::Color color,
                          Graphics::Bitmap const& bitmap) const;
    void _paintText(platform::Painter& painter, Graphics::Rectangle const& area) const;
    Graphics::Bitmap const& _bitmap() const { return _backgroundBitmap; }

private:
    Base::String _text;
    platform::TextStyle _style;
    Graphics::Color _backgroundColor = Graphics::Colors::Transparent;
    Graphics::Bitmap _backgroundBitmap;
    int _cornerRadius = 0;
};

} // namespace Tizen::Ui::Controls
