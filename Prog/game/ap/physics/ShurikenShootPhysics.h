#pragma once

#include "game/ap/physics/ShootPhysics.h"

namespace ap {

/// A thrown star. Unlike a plain shot it lives on off the screen, where each update raises "onOutOfScreen".
class ShurikenShootPhysics final : public ShootPhysics {
public:
    using ShootPhysics::ShootPhysics;

    ComponentCode getCode() const override { return PP_SHURIKEN_SHOOT; }
    void update(float dt) override;
};

} // namespace ap
