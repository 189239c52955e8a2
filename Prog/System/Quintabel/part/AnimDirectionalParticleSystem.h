#pragma once

#include "gfx/TextureSlot.h"
#include "math/Bounds.h"
#include "math/Matrix.h"
#include "part/ParticleBuffer.h"
#include "part/ParticleQuad.h"
#include "part/ParticleSystem.h"
#include "part/TimeController.h"

namespace cam {
class Camera;
}

namespace part {

class ParticleMover;

/// Emits particles into a cone around its node's Y axis, and moves them under gravity and the curves of its
/// parameter record. Gravity pulls along the world's -Y.
class AnimDirectionalParticleSystem final : public ParticleSystem {
public:
    /// Everything that is passed must outlive the system; the node and the surface may be null. The record's
    /// texture, if loaded, becomes that of the renderer's material.
    AnimDirectionalParticleSystem(ParticleBuffer& buffer, uint32_t maxParticles,
                                  AnimDirectionalParams const& params, gfx::SceneNode* node,
                                  Renderer& quadRenderer, IEmitSurface* surface);

    bool update(float dt, uint32_t mask) override;
    bool isStopped() const override { return liveCount == 0 && !_timeController.isRunning(); }
    void start() override;
    void startStopping() override { _timeController.setState(TimeController::State::Stopped); }
    AnimDirectionalParams const& getParams() const override { return _params; }

    /// Writes a key and a quad for each particle that the camera can see, and gives their number. The keys
    /// count the quads from `firstIndex`. Without frames or a loaded texture there are none.
    uint32_t buildQuads(ParticleSortKey* keys, ParticleQuad* quads, uint32_t firstIndex,
                        cam::Camera const& camera) const;

    /// The youngest first. None when the system has not been updated since the buffer's last switch.
    std::span<ParticleState const> particles() const;
    /// Around the particles, or the emitter's position when there are none.
    math::AABB const& bounds() const { return _bounds; }

private:
    void _simulate(float dt);
    bool _hasFixedStep() const;
    float _timelineStep(float dt) const;
    /// The part of an update in which the timeline still runs.
    float _emissionTime(float dt) const;
    uint32_t _takeEmissionCount(float startTime, float dt);
    /// Gives the way that the emitter has gone since the last update.
    math::Vector3 _moveEmitter(math::Vector3 const& position);
    void _emit(uint32_t count, math::Vector3 const& way, float dt, ParticleMover& mover,
               ParticleBuffer::Writer& writer) const;
    math::Matrix43 const& _worldMatrix() const;

    AnimDirectionalParams const& _params;
    gfx::TextureSlot _texture;
    TimeController _timeController;
    ParticleBuffer& _particleBuffer;
    /// The first of `liveCount` records, and the buffer's frame in which they were written.
    ParticleState const* _runBegin = nullptr;
    uint32_t _runFrame = 0;
    uint32_t _maxParticles;
    float _scale = 1;
    /// What every play starts with at least, as the amounts of a burst of one particle may add up to 0.99999.
    static constexpr float leastFirstCarry = 0.001f;
    /// The fraction of a particle that is owed to the next update.
    float _emissionCarry = leastFirstCarry;
    bool _hasEmitterPosition = false;
    math::Vector3 _emitterPosition{};
    math::AABB _bounds{};
};

} // namespace part
