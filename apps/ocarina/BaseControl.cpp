/*
 * Remembers a control's owner, which may be null, and can make the control listen to its own
 * touches.
 */
#include "apps/ocarina/BaseControl.h"

#include "platform/ui/Touch.h"

namespace ocarina {

bool BaseControl::Construct(Rectangle const& bounds, Container* owner) {
    _owner = owner;
    Container::Construct(bounds);
    return true;
}

void BaseControl::EnableTouch(bool isMultipoint) {
    AddTouchEventListener(*this);
    Touch().SetMultipointEnabled(*this, isMultipoint);
}

} // namespace ocarina
