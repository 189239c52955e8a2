#pragma once

#include "game/ap/drawing/DepthPath.h"
#include "game/ap/trail/RibbonTrail.h"

namespace ap::trail {

/// A ribbon in perspective, for a point that a `ScaleFlashDrawing` draws; on any other it stays empty.
///
/// A joint is pushed away from the screen's centre by its depth factor, which the ribbon's projection divides
/// by again. So the joint shows where the point was, and only the width shrinks.
class ZTrail final : public RibbonTrail {
public:
    /// `scale` is half the width in pixels, which also fades to nothing between the two depth factors.
    ZTrail(float scale, char const* texture, gfx::Color const& color, float fadeStartZ, float fadeEndZ,
           float lifeTime);

    ComponentCode getCode() const override { return APT_ZTRAIL; }
    void update(float dt) override;

private:
    Anchoring _anchoring() const override { return {.spacing = 0, .measuresThirdFromSecond = true}; }
    input::Ribbon::Joint _shape(Joint const& joint, bool isTail) const override;

    drawing::DepthPath _fade;
};

} // namespace ap::trail
