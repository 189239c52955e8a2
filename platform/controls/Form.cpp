/*
 * Sizes a form to the screen, adds the bars its style asks for and places other children between
 * them. The bars are ordinary children owned by the container; the form keeps plain pointers to
 * them, and a null pointer means there is no such bar. Title and client area depend on these
 * pointers, so a bar has to be constructed before it is used.
 */
#include "platform/controls/Form.h"

#include "platform/controls/Footer.h"
#include "platform/controls/FormResource.h"
#include "platform/controls/Header.h"
#include "platform/ui/Look.h"

namespace Tizen::Ui::Controls {

using namespace Graphics;
namespace look = platform::look;

Form::Form() : _background(look::background) {}

result Form::Construct(unsigned style) {
    Rectangle const screen = look::screenBounds();
    int const barHeight = look::scaled(96);
    SetBounds(screen);
    // A bar that exists is kept, so Construct can be called again to add another one. The resource
    // loader relies on this when it meets a header or footer line.
    if ((style & (FormStyle::Title | FormStyle::Header)) && !_header) {
        _header = AddControl(std::make_unique<Header>());
        _header->SetBounds({0, 0, screen.width, barHeight});
    }
    if ((style & FormStyle::Footer) && !_footer) {
        _footer = AddControl(std::make_unique<Footer>());
        _footer->SetBounds({0, screen.height - barHeight, screen.width, barHeight});
    }
    return Result::Success;
}

result Form::Construct(Base::String const& resourceId) {
    // Gives the form its screen size before the file adds controls; bars come later, as the file
    // names them.
    Construct(FormStyle::Normal);
    return platform::loadFormResource(resourceId, *this);
}

void Form::SetBackgroundColor(Color color) {
    _background = color;
    _changed();
}

result Form::SetTitleText(Base::String const& title, HorizontalAlignment alignment) {
    if (!_header) {
        return Result::InvalidState;
    }
    _header->SetTitleText(title);
    _header->SetTextHorizontalAlignment(alignment);
    return Result::Success;
}

Rectangle Form::GetClientAreaBounds() const {
    int const top = _header ? _header->GetHeight() : 0;
    // A missing bar takes no height. A form 1280 high with two bars of 96 has a client area from
    // 96, 1088 high.
    return {0, top, GetWidth(), GetHeight() - top - (_footer ? _footer->GetHeight() : 0)};
}

void Form::_paint(platform::Painter& painter) {
    painter.fillRectangle(_area(), _background);
}

void Form::_onKeyReleased(KeyCode key) {
    if (key == KeyCode::Back && _backListener) {
        _backListener->OnFormBackRequested(*this);
    }
}

Point Form::_originOf(Control const& child) const {
    // The bars are placed against the form itself, other children against the client area. Below a
    // header of 96, a child at y 10 appears at y 110 minus 4, that is 106.
    return &child == _header || &child == _footer ? Point() : GetClientAreaBounds().GetTopLeft();
}

} // namespace Tizen::Ui::Controls
