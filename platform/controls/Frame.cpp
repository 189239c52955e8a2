/*
 * Keeps track of which of several forms is on screen. The current form is a plain pointer to a
 * child, so SetCurrentForm accepts only children and _onRemoved replaces the pointer when that
 * child goes.
 */
#include "platform/controls/Frame.h"

#include "platform/ui/Look.h"

namespace Tizen::Ui::Controls {

result Frame::Construct() {
    return Container::Construct(platform::look::screenBounds());
}

Orientation Frame::GetOrientation() const {
    // A square frame counts as portrait.
    return GetWidth() > GetHeight() ? Orientation::Landscape : Orientation::Portrait;
}

result Frame::SetCurrentForm(Form& form) {
    if (form.GetParent() != this) {
        return Result::InvalidArgument;
    }
    _currentForm = &form;
    _changed();
    return Result::Success;
}

bool Frame::_shows(Control const& child) const {
    // Children that are not forms are shown whichever form is current.
    return child.GetShowState() && (&child == _currentForm || !dynamic_cast<Form const*>(&child));
}

void Frame::_onRemoved(Control& child) {
    if (&child != _currentForm) {
        return;
    }
    _currentForm = nullptr;
    // Runs to the end without stopping, so the last form among the children wins; with none left
    // the pointer stays null.
    for (auto const& control : _children()) {
        if (auto* const form = dynamic_cast<Form*>(control.get())) {
            _currentForm = form;
        }
    }
}

} // namespace Tizen::Ui::Controls
