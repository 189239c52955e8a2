#pragma once

#include "platform/ui/Container.h"

namespace Tizen::Ui {
enum class Orientation { Portrait, Landscape };
}

namespace Tizen::Ui::Controls {

class Footer;
class Form;
class Header;

class IFormBackEventListener {
public:
    virtual ~IFormBackEventListener() = default;
    /// The back key was released.
    virtual void OnFormBackRequested(Form& source) = 0;
};

/// The parts of a form, to be or-ed together. A desktop has no indicator bar and no soft keys; a title is a
/// header.
namespace FormStyle {
inline constexpr unsigned Normal = 0;
inline constexpr unsigned Title = 0x1;
inline constexpr unsigned Indicator = 0x2;
inline constexpr unsigned SoftKey0 = 0x10;
inline constexpr unsigned SoftKey1 = 0x20;
inline constexpr unsigned Header = 0x1000;
inline constexpr unsigned Footer = 0x2000;
} // namespace FormStyle

/// One screen of an application. It fills the frame; its children lie in the client area between header and
/// footer.
class Form : public Container {
public:
    Form();

    result Construct(unsigned style);
    /// Builds the form and its controls from res/forms/<resourceId>.form. On failure, which is logged, it is
    /// empty.
    result Construct(Base::String const& resourceId);

    /// A desktop window does not rotate, so a form always has the frame's orientation.
    void SetOrientation(Orientation) {}
    void SetBackgroundColor(Graphics::Color color);
    /// `InvalidState` without a header.
    result SetTitleText(Base::String const& title, Graphics::HorizontalAlignment alignment);

    Graphics::Rectangle GetClientAreaBounds() const;
    /// Null when the form has none.
    Header* GetHeader() const { return _header; }
    Footer* GetFooter() const { return _footer; }

    void SetFormBackEventListener(IFormBackEventListener* listener) { _backListener = listener; }

private:
    void _paint(platform::Painter& painter) override;
    void _onKeyReleased(KeyCode key) override;
    Graphics::Point _originOf(Control const& child) const override;

    Graphics::Color _background;
    Header* _header = nullptr;
    Footer* _footer = nullptr;
    IFormBackEventListener* _backListener = nullptr;
};

} // namespace Tizen::Ui::Controls
