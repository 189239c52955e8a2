#pragma once

#include "game/ap/trail/RibbonTrail.h"

namespace ap::trail {

/// A flat ribbon that is `scale` times as wide as the point's drawing, and transparent at its tail.
class DynamicRectTrail final : public RibbonTrail {
public:
    DynamicRectTrail(float scale, char const* texture, gfx::Color const& color, float lifeTime)
        : RibbonTrail(scale, texture, color, lifeTime) {}

    ComponentCode getCode() const override { return APT_RECT; }
    void update(float dt) override;

    void changeLifeTime(float lifeTime) { _lifeTime = lifeTime; }
    void changeScale(float scale) { _scale = scale; }
    void changeColor(gfx::Color const& color) { _color = color.toArgb(); }

    /// What a joint that is added now gets. Only while there is a point.
    float getHalfWidth() const;

private:
    Anchoring _anchoring() const override;
    input::Ribbon::Joint _shape(Joint const& joint, bool isTail) const override;
};

} // namespace ap::trail
