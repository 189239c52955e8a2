/*
 * Turns each particle of a run into a quad and a sort key, or drops it if it has no size, no alpha
 * or a depth out of range. Place and depth come from the camera's matrices, size and texture
 * rectangle from the frame that the particle's age selects. Keys and quads are written without
 * gaps, and both arrays need room for the whole run, as nothing may be dropped.
 */
#include "part/QuadBuilder.h"

#include "gfx/tex/Texture.h"
#include "part/AnimDirectionalParams.h"

#include <bit>

namespace part {
namespace {

using lanes::Floats;

// This and the next constant are 1024 steps divided by a full turn, so they must change together
// with `rotationSteps`.
constexpr float stepsPerDegree = 2.8444443f;
constexpr float stepsPerRadian = 162.97466f;
constexpr uint32_t alphaByte = 0xFF000000;

/// The camera's matrices, as far as they concern the centre of a quad.
class Projector {
public:
    Projector(cam::Camera const& camera, AnimDirectionalParams const& params)
        : _view(camera.getViewMatrix()),
          _zRow(camera.getProjection().rows[2]),
          _wRow(camera.getProjection().rows[3]),
          // The camera looks along -Z.
          _nearZ(-camera.getNear()),
          _zOffset(params.zOffset),
          _isZIgnored(params.isZIgnored != 0) {}

    Floats toView(float const (&position)[3]) const {
        return lanes::load(&_view.rows[0]) * position[0] + lanes::load(&_view.rows[1]) * position[1] +
               lanes::load(&_view.rows[2]) * position[2] + lanes::load(&_view.rows[3]);
    }

    /// The first four fields of a quad.
    Floats project(Floats view) const {
        // The offset changes the depth alone; the last lane uses the true view z, so the size on
        // screen stays. As the camera looks along -Z, a positive offset brings the quad nearer.
        float const shifted = (_isZIgnored ? _nearZ : view[2]) + _zOffset;
        return Floats{view[0], view[1], shifted * _zRow.z + _wRow.z, 1} /
               Floats{1, 1, shifted * _zRow.w + _wRow.w, view[2] * _zRow.w + _wRow.w};
    }

private:
    math::Matrix43 _view;
    math::Vector4 _zRow;
    math::Vector4 _wRow;
    float _nearZ;
    float _zOffset;
    bool _isZIgnored;
};

} // namespace

QuadBuilder::QuadBuilder(AnimDirectionalParams const& params, gfx::tex::Texture const& texture, float scale,
                         cam::Camera const& camera)
    : _params(params),
      _camera(camera),
      _scale(scale),
      _texelWidth(1.0f / texture.getWidth()),
      _texelHeight(1.0f / texture.getHeight()) {}

uint32_t QuadBuilder::build(std::span<ParticleState const> run, ParticleSortKey* keys, ParticleQuad* quads,
                            uint32_t firstIndex) const {
    Projector const projector(_camera, _params);
    Floats const baseSize{_params.width, _params.height, _params.width, _params.height};
    // A sheet of 1 by 1 sums to 2 and keeps frame 0. The wider type keeps the sum from
    // overflowing.
    bool const isAnimated = int64_t{_params.sDivisions} + _params.tDivisions > 2;
    uint32_t const colourMask = _params.isAdditive ? ~alphaByte : UINT32_MAX;

    // A run is ordered by age, so neighbours mostly show the same frame.
    uint32_t frameIndex = 0;
    FrameShape shape = _shapeOf(frameIndex);
    uint32_t count = 0;
    for (ParticleState const& particle : run) {
        if (isAnimated && _frameIndexOf(particle) != frameIndex) {
            frameIndex = _frameIndexOf(particle);
            shape = _shapeOf(frameIndex);
        }
        // The base size repeats width and height, so that the frame's offsets in the last two
        // lanes are scaled like its size.
        Floats const extent = particle.curveScale * particle.sizeFactor * _scale * baseSize * shape.extent;
        Floats const view = projector.toView(particle.position);
        float const depth = -view[2];
        bool const isInRange = depth >= _params.distNear && depth <= _params.distFar;
        // The negated comparison also drops a NaN size. Alpha is tested before the mask is
        // applied, as the mask clears it for additive particles, which must still be drawn.
        if (!(extent[0] * extent[1] > 0) || !isInRange || (particle.colour & alphaByte) == 0) {
            continue;
        }

        ParticleQuad& quad = quads[count];
        // Each of these stores fills four neighbouring fields, so the order of the fields in
        // `ParticleQuad` must match that of the lanes.
        lanes::store(&quad.x, projector.project(view));
        lanes::store(&quad.width, extent);
        lanes::store(&quad.textureWidth, shape.rectangle);
        quad.rotation = _rotationOf(particle);
        quad.colour = particle.colour & colourMask;
        keys[count] = {firstIndex + count, std::bit_cast<uint32_t>(depth)};
        ++count;
    }
    return count;
}

QuadBuilder::FrameShape QuadBuilder::_shapeOf(uint32_t frameIndex) const {
    AnimDirectionalParticleFrame const& frame = _params.frames[frameIndex];
    float const fullWidth = frame.width + frame.trimLeft + frame.trimRight;
    float const fullHeight = frame.height + frame.trimTop + frame.trimBottom;
    // The centre moves by what is trimmed unevenly. A width of 32 with 8 trimmed left and 24 right
    // has a full width of 64: the share is 0.5 and the offset (8 + 16) / 64 - 0.5 = -0.125.
    return {.extent = Floats{frame.width / fullWidth, frame.height / fullHeight,
                             (frame.trimLeft + frame.width / 2) / fullWidth - 0.5f,
                             (frame.trimTop + frame.height / 2) / fullHeight - 0.5f},
            .rectangle = Floats{frame.width * _texelWidth, frame.height * _texelHeight,
                                (frame.x + frame.width / 2) * _texelWidth,
                                (frame.y + frame.height / 2) * _texelHeight}};
}

inline uint32_t QuadBuilder::_frameIndexOf(ParticleState const& particle) const {
    float const age = particle.lifetime - particle.remaining;
    // The animation holds its last frame: at 10 frames a second, an age of 0.5 gives 5, which
    // becomes 3 if there are 4 frames.
    return std::min(cstl::saturate<uint32_t>(age * _params.frameChangeRate), _params.frameCount - 1);
}

inline uint32_t QuadBuilder::_rotationOf(ParticleState const& particle) const {
    float steps = particle.angle * stepsPerDegree;
    if (_params.orientOnSpeed) {
        math::Vector3 const velocity(particle.velocity[0], particle.velocity[1], particle.velocity[2]);
        // Replaces the particle's own angle. Flying down the screen gives 0, and flying right a
        // quarter turn.
        steps =
            std::atan2(dot(velocity, _camera.getRight()), -dot(velocity, _camera.getUp())) * stepsPerRadian;
    }
    // The unsigned remainder wraps negative angles correctly, because 1024 divides the range of
    // the type: -100 degrees give -284 steps, and so 740.
    return static_cast<uint32_t>(cstl::saturate<int32_t>(steps)) % rotationSteps;
}

} // namespace part
