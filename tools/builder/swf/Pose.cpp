/*
 * Blends two poses field by field and turns a pose into the matrix and colour transform that SWF
 * placement uses. Each result is computed afresh from the fields.
 */
#include "tools/builder/swf/Pose.h"

#include <cmath>
#include <numbers>

namespace builder {

// `fraction` isn't clamped, so values outside 0 to 1 extrapolate. Angles mix as plain numbers:
// halfway from 350 to 10 degrees is 180, not 0.
Pose Pose::between(Pose const& from, Pose const& to, float fraction) {
    auto const mix = [&](float Pose::*field) { return std::lerp(from.*field, to.*field, fraction); };
    auto const mixColor = [&](gfx::Color const& one, gfx::Color const& other) -> gfx::Color {
        return {std::lerp(one.r, other.r, fraction), std::lerp(one.g, other.g, fraction),
                std::lerp(one.b, other.b, fraction), std::lerp(one.a, other.a, fraction)};
    };
    // A field left out here would take its default instead of being mixed.
    return {.x = mix(&Pose::x),
            .y = mix(&Pose::y),
            .scale = mix(&Pose::scale),
            .scaleX = mix(&Pose::scaleX),
            .scaleY = mix(&Pose::scaleY),
            .degrees = mix(&Pose::degrees),
            .alpha = mix(&Pose::alpha),
            .tint = mixColor(from.tint, to.tint),
            .glow = mixColor(from.glow, to.glow)};
}

swf::Matrix Pose::matrix() const {
    float const radians = degrees * std::numbers::pi_v<float> / 180;
    swf::Matrix const turn{std::cos(radians), -std::sin(radians), std::sin(radians), std::cos(radians), x, y};
    // The right-hand scale applies first, so it leaves `x` and `y` unscaled.
    return turn * swf::Matrix{scale * scaleX, 0, 0, scale * scaleY, 0, 0};
}

swf::ColorTransform Pose::colorTransform() const {
    auto const times = [](float factor) {
        return cstl::saturate<int16_t>(std::round(factor * swf::ColorTransform::multiplierOne));
    };
    auto const plus = [](float addend) {
        return cstl::saturate<int16_t>(std::round(addend * swf::ColorTransform::addendOne));
    };
    // `alpha` fades only the multiplier: 0.5 with a `tint.a` of 0.5 gives 0.25, while `glow.a` is
    // added in full.
    return {{times(tint.r), times(tint.g), times(tint.b), times(tint.a * alpha)},
            {plus(glow.r), plus(glow.g), plus(glow.b), plus(glow.a)}};
}

} // namespace builder
