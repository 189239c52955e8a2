/*
 * Turns elapsed time into progress along a chosen curve. evaluateFade makes a fraction of the
 * duration and interpolate bends it; every shape gives 0 at 0 and 1 at 1.
 */
#include "sound2/Fade.h"

namespace sound2 {

float interpolate(CurveShape shape, float t) {
    constexpr float gentleExponent = 1.4142135f;
    float const rest = 1 - t;
    switch (shape) {
    case ShapeHold:
        return t == 1 ? 1 : 0;
    case ShapeCubicOut:
        return 1 - rest * rest * rest;
    case ShapeQuadraticOut:
        return (2 - t) * t;
    case ShapeGentleOut:
        return 1 - std::pow(rest, gentleExponent);
    // Fast at both ends and slow in the middle: 0.25 gives 0.375, and 0.75 gives 0.625.
    case ShapeInvertedS:
        return t < 0.5f ? 2 * t * rest : 1 - 2 * t * rest;
    // The opposite: 0.25 gives 0.125, and 0.75 gives 0.875.
    case ShapeS:
        return t < 0.5f ? 2 * t * t : 2 * t * (2 - t) - 1;
    case ShapeGentleIn:
        return std::pow(t, gentleExponent);
    case ShapeQuadraticIn:
        return t * t;
    case ShapeCubicIn:
        return t * t * t;
    default:
        return t;
    }
}

float evaluateFade(Fade const& fade, uint32_t elapsedMs) {
    // Catches a zero duration too, before the division.
    if (elapsedMs >= fade.durationMs) {
        return 1;
    }
    return interpolate(fade.shape, static_cast<float>(elapsedMs) / static_cast<float>(fade.durationMs));
}

} // namespace sound2
