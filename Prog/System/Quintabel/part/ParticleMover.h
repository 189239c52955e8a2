#pragma once

#include "math/Bounds.h"
#include "part/Lanes.h"
#include "part/ParticleBuffer.h"

#include <span>

namespace part {

struct AnimDirectionalParams;

/// Ages and moves the particles of one system in one update, and finds the box around them.
class ParticleMover {
public:
    /// `drift` is a velocity that all particles have on top of their own.
    ParticleMover(AnimDirectionalParams const& params, math::Vector3 const& drift, float scale);

    /// How long each particle of a run is advanced: the k-th by `base + (firstStep + k) * step`.
    struct Times {
        float base = 0;
        float step = 0;
        uint32_t firstStep = 0;
    };

    /// Writes those that survive, in their order.
    void advance(std::span<ParticleState const> run, Times times, ParticleBuffer::Writer& writer);

    /// Encloses the quads of all that were written.
    math::AABB bounds() const;

private:
    AnimDirectionalParams const& _params;
    lanes::Floats _drift;
    /// Half the longer side of a particle whose size factors are 1.
    float _radius;
    lanes::Floats _boundsMin;
    lanes::Floats _boundsMax;
};

} // namespace part
