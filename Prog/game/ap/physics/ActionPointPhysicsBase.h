#pragma once

#include "game/ap/physics/IPhysics.h"

namespace ap {

/// A position, and the answers of physics that has no speed or path to report.
class ActionPointPhysicsBase : public IPhysics {
public:
    math::Vector2 getSpeed() const override { return math::v2Zero; }
    math::Vector2 getPos() const override { return _position; }
    math::Vector2 getFinishPos() const override { return _position + nominalPath; }
    math::Vector2 getStartPos() const override { return _position; }
    float getDistance() const override { return 0; }

protected:
    /// Gives a path that leads nowhere a length and a direction all the same.
    static constexpr math::Vector2 nominalPath{10, 10};

    explicit ActionPointPhysicsBase(math::Vector2 const& position) : _position(position) {}

    /// The edges count as on the screen.
    bool _isOnScreen() const;

    math::Vector2 _position;
};

} // namespace ap
