#pragma once

#include "game/ap/IComponent.h"
#include "math/Bounds.h"

namespace target {
class Target;
}

namespace ap::hit {

/// A circle in pixels; its centre's z is 0.
using HitArea = math::Sphere;

/// Decides whether a point strikes one of a target's areas.
class IHit : public ComponentOfKind<ComponentKind::Hit> {
public:
    /// May call scripts, which may replace the component and destroy the target.
    virtual void hitTest(target::Target const& target) = 0;
    virtual HitArea getHitArea() const = 0;
    /// Whether the point's centre, flying on as it does, will enter one of the target's circles.
    virtual bool willHit(target::Target const& target) const = 0;
};

} // namespace ap::hit
