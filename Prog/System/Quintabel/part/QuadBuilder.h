#pragma once

#include "cam/Camera.h"
#include "part/Lanes.h"
#include "part/ParticleQuad.h"
#include "part/ParticleState.h"

#include <span>

namespace gfx::tex {
class Texture;
}

namespace part {

struct AnimDirectionalParams;

/// Turns the particles of one system into what one camera sees of them.
class QuadBuilder {
public:
    /// The record must have frames.
    QuadBuilder(AnimDirectionalParams const& params, gfx::tex::Texture const& texture, float scale,
                cam::Camera const& camera);

    /// Writes a key and a quad for each visible particle, and gives their number. The keys count the quads
    /// from `firstIndex`.
    uint32_t build(std::span<ParticleState const> run, ParticleSortKey* keys, ParticleQuad* quads,
                   uint32_t firstIndex) const;

private:
    /// What a frame contributes to a quad.
    struct FrameShape {
        /// Width, height and offsets, as shares of the untrimmed frame.
        lanes::Floats extent;
        /// Width, height and centre in the texture.
        lanes::Floats rectangle;
    };

    FrameShape _shapeOf(uint32_t frameIndex) const;
    uint32_t _frameIndexOf(ParticleState const& particle) const;
    uint32_t _rotationOf(ParticleState const& particle) const;

    AnimDirectionalParams const& _params;
    cam::Camera const& _camera;
    float _scale;
    float _texelWidth;
    float _texelHeight;
};

} // namespace part
