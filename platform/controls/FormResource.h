#pragma once

#include "platform/base/String.h"

namespace Tizen::Ui::Controls {
class Form;
class Popup;
} // namespace Tizen::Ui::Controls

namespace platform {

// Fill an empty form or popup from res/forms/<id>.form. What is wrong is logged. A file that cannot be read
// or parsed fails and adds nothing; an unknown control or a malformed value is merely left out.

result loadFormResource(Tizen::Base::String const& id, Tizen::Ui::Controls::Form& form);
result loadFormResource(Tizen::Base::String const& id, Tizen::Ui::Controls::Popup& popup);

} // namespace platform
