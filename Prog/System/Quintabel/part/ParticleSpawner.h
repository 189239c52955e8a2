#pragma once

#include "math/Matrix.h"
#include "part/ParticleState.h"

namespace part {

class IEmitSurface;
struct AnimDirectionalParams;

/// Gives birth to the particles of one system in one update.
struct ParticleSpawner {
    /// Draws its values from `getRandGen`. `distanceBack` is how far behind its present place the emitter was
    /// when the particle was born.
    ParticleState spawn(math::Vector3 const& distanceBack) const;

    AnimDirectionalParams const& params;
    math::Matrix43 const& world;
    /// May be null.
    IEmitSurface const* surface;
    /// The speed curve's value.
    float speedFactor;
    float scale;
};

} // namespace part
