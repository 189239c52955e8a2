#pragma once

#include "game/ap/IComponent.h"

namespace ap {

/// Decides where a point is. Positions and lengths are pixels, unless a name says UCS.
class IPhysics : public ComponentOfKind<ComponentKind::Physics> {
public:
    /// May call scripts, which may replace the component.
    virtual void update(float dt) = 0;

    /// Each kind has a unit of its own here.
    virtual math::Vector2 getSpeed() const = 0;
    /// Where that leads on the screen. The length means nothing.
    virtual math::Vector2 getHeading() const { return getSpeed(); }
    virtual math::Vector2 getPos() const = 0;
    /// The ends of the flight path, by which drawings turn and scale.
    virtual math::Vector2 getFinishPos() const = 0;
    virtual math::Vector2 getStartPos() const = 0;
    /// How far a shot has flown.
    virtual float getDistance() const = 0;

    /// For the moment before the Lua state closes.
    virtual void releaseScriptValues() {}
};

} // namespace ap
