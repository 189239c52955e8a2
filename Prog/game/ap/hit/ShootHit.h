#pragma once

#include "game/ap/hit/HitDummy.h"

namespace ap::hit {

/// Strikes once, and raises the event that the area names. A line adds the direction in which the point would
/// bounce off it.
class ShootHit final : public HitDummy {
public:
    /// The hit radius for each pixel of the drawing's size.
    explicit ShootHit(float radiusScale) : _radiusScale(radiusScale) {}

    ComponentCode getCode() const override { return PH_SHOOT_HIT; }
    void hitTest(target::Target const& target) override;
    HitArea getHitArea() const override;
    bool willHit(target::Target const& target) const override;

private:
    bool _isArmed() const;

    float _radiusScale;
    bool _hit = false;
};

} // namespace ap::hit
