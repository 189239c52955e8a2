#pragma once

#include "apps/ocarina/TimedRedraw.h"

namespace ocarina {

/// The base of the controls that the app draws itself.
class BaseControl : public TimedRedraw<Container>, public ITouchEventListener {
public:
    bool Construct(Rectangle const& bounds, Container* owner = nullptr);
    Container* GetOwner() const { return _owner; }

    /// Makes the control its own touch listener.
    void EnableTouch(bool isMultipoint);

private:
    Container* _owner = nullptr;
};

} // namespace ocarina
