#pragma once

#include "game/ap/IComponent.h"

namespace ap::sound {

/// Makes a point's life heard. The point reports the first two events itself, and scripts the others.
class ISound : public ComponentOfKind<ComponentKind::Sound> {
public:
    virtual void pointActivate() = 0;
    virtual void pointDeactivate() = 0;
    virtual void pointThrow() = 0;
    virtual void pointHit() = 0;

    /// Sounds the loop of a point that is under way already, when this takes the place of what sounded its
    /// own.
    virtual void continueLoop() = 0;
};

} // namespace ap::sound
