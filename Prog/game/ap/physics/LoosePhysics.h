#pragma once

#include "game/ap/physics/ActionPointPhysicsBase.h"

namespace ap {

/// Drifts diagonally away from the screen's centre. Once it has covered its distance, each update raises
/// "onLooseFinish".
class LoosePhysics final : public ActionPointPhysicsBase {
public:
    LoosePhysics(math::Vector2 const& position, float distance, float speed);

    ComponentCode getCode() const override { return PP_LOOSE; }
    void update(float dt) override;

private:
    math::Vector2 _direction;
    math::Vector2 _start;
    float _speed;
    float _distance;
};

} // namespace ap
