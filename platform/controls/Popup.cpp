/*
 * Centres a window on the screen and paints it as a rounded card, with a strip for the title if
 * there is one. `GetClientAreaBounds` alone decides the strip's height: painting takes it from
 * there, and so does the origin of the controls, so the two move together.
 */
#include "platform/controls/Popup.h"

#include "platform/controls/FormResource.h"
#include "platform/ui/Look.h"

namespace Tizen::Ui::Controls {

using namespace Graphics;
namespace look = platform::look;

Popup::Popup() : _background(look::surface) {}

result Popup::Construct(Dimension size) {
    Rectangle const screen = look::screenBounds();
    // On a screen 720 wide, a popup 600 wide starts at x = 60 and leaves 60 on either side.
    SetBounds({(screen.width - size.width) / 2, (screen.height - size.height) / 2, size.width, size.height});
    return Result::Success;
}

result Popup::Construct(Base::String const& resourceId) {
    // Comes first, so that the form is loaded into a popup that already has bounds.
    Construct(Dimension{look::scaled(600), look::scaled(400)});
    return platform::loadFormResource(resourceId, *this);
}

void Popup::SetTitleText(Base::String const& title) {
    _title = title;
    _changed();
}

void Popup::SetBackgroundColor(Color color) {
    _background = color;
    _changed();
}

Rectangle Popup::GetClientAreaBounds() const {
    int const top = _title.IsEmpty() ? 0 : look::scaled(96);
    return {0, top, GetWidth(), GetHeight() - top};
}

void Popup::_paint(platform::Painter& painter) {
    painter.fillRoundRectangle(_area(), {look::scaled(28), look::scaled(28)}, _background);
    painter.drawText({0, 0, GetWidth(), GetClientAreaBounds().y}, _title,
                     {.size = look::scaled(38), .horizontal = HorizontalAlignment::Center, .isBold = true});
}

} // namespace Tizen::Ui::Controls
