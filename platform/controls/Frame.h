#pragma once

#include "platform/controls/Form.h"

namespace Tizen::Ui::Controls {

/// The application's whole screen. It has no look of its own, so a GL picture shows through; of the forms
/// added to it, it shows the current one.
class Frame : public Container {
public:
    result Construct();

    Orientation GetOrientation() const;

    /// Null when the frame has no form. When the current one is removed, the last one added takes its place.
    Form* GetCurrentForm() const { return _currentForm; }
    /// `form` must have been added.
    result SetCurrentForm(Form& form);

private:
    bool _shows(Control const& child) const override;
    void _onRemoved(Control& child) override;

    Form* _currentForm = nullptr;
};

} // namespace Tizen::Ui::Controls
