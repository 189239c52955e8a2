/*
 * Turns the elapsed time into a displacement: one fading sine scales two random angles and a shift
 * along the up axis alike.
 */
#include "game/cam/ShakingEffect.h"

#include "math/RandGen.h"

namespace cam {
namespace {

float randomAngle(float maxDegrees) {
    return math::RandGen::getGlobal().getFloat() * (maxDegrees * math::radiansPerDegree);
}

} // namespace

ShakingEffect::ShakingEffect(ShakingEffectParams const& params)
    : _params(params), _yaw(randomAngle(params.rotate)), _pitch(randomAngle(params.rotate)) {}

math::Matrix43 ShakingEffect::displacement() const {
    // From 0 to just below 1, as long as the effect isn't finished.
    float const progress = _elapsed / _params.time;
    // With a count of 2, an eighth of the time gives 0.875 and five eighths give 0.375.
    float const swing =
        (1 - progress) * std::sin(2 * math::pi * static_cast<float>(_params.count) * progress);

    float const yaw = _yaw * swing;
    float const pitch = _pitch * swing;
    math::Vector3 const right(std::cos(yaw), 0, -std::sin(yaw));
    math::Vector3 const back(std::sin(yaw) * std::cos(pitch), -std::sin(pitch),
                             std::cos(yaw) * std::cos(pitch));
    return {{right, math::cross(back, right), back, math::vUnitY * (_params.amplitude * swing)}};
}

} // namespace cam
