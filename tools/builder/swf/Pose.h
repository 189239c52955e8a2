#pragma once

#include "gfx/Color.h"
#include "swf/Geometry.h"

namespace builder {

/// Where and how a character is placed, relative to its timeline: `{.x = 100, .y = 40, .alpha = 0.5f}`.
struct Pose {
    /// The part `fraction` of the way from one pose to another.
    static Pose between(Pose const& from, Pose const& to, float fraction);

    /// Scales, turns and then moves.
    swf::Matrix matrix() const;
    swf::ColorTransform colorTransform() const;

    float x = 0;
    float y = 0;
    float scale = 1;
    /// On top of `scale`, for one axis each.
    float scaleX = 1;
    float scaleY = 1;
    /// Clockwise.
    float degrees = 0;
    float alpha = 1;
    /// Multiplies the colours.
    gfx::Color tint = {1, 1, 1, 1};
    /// Is added to them afterwards.
    gfx::Color glow = {0, 0, 0, 0};
};

} // namespace builder
