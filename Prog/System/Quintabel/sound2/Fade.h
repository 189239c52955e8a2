#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace sound2 {

/// How a fade or a curve's segment gets from 0 to 1.
enum CurveShape : uint32_t {
    ShapeHold,
    ShapeLinear,
    ShapeCubicOut,
    ShapeQuadraticOut,
    ShapeGentleOut,
    ShapeInvertedS,
    ShapeS,
    ShapeGentleIn,
    ShapeQuadraticIn,
    ShapeCubicIn,
    shapeCount,
};

/// `t` lies in [0, 1].
float interpolate(CurveShape shape, float t);

/// By default, a jump.
struct Fade {
    uint32_t durationMs = 0;
    CurveShape shape = ShapeLinear;
};

/// How far the fade has come, from 0 to 1.
float evaluateFade(Fade const& fade, uint32_t elapsedMs);

/// A fade on its way.
struct RunningFade {
    uint32_t elapsed(uint32_t now) const { return now - start; }
    uint32_t timeLeft(uint32_t now) const {
        return fade.durationMs - std::min(fade.durationMs, elapsed(now));
    }
    float progress(uint32_t now) const { return evaluateFade(fade, elapsed(now)); }

    Fade fade;
    uint32_t start;
};

inline float gainOfDecibels(float decibels) {
    return std::pow(10.0f, decibels * 0.05f);
}

} // namespace sound2
