/*
 * Simulates one emitter whose particles form a contiguous run in a buffer shared with other
 * systems. Each update works out how many particles are due, advances the timeline, moves the
 * emitter, then writes the newborn and after them the surviving particles as a new run.
 * `_runBegin`, `_runFrame` and `liveCount` describe that run and mean something only when compared
 * with the buffer's frame counter. `buildQuads` reads the run of the current frame, so it has to
 * come after `update` and before the buffer's next switch.
 */
#include "part/AnimDirectionalParticleSystem.h"

#include "datacompile/AutoRegister.h"
#include "datacompile/EmptyPointer.h"
#include "gfx/Material.h"
#include "gfx/SceneNode.h"
#include "math/Frustum.h"
#include "part/AnimDirectionalParams.h"
#include "part/IEmitSurface.h"
#include "part/ParticleMover.h"
#include "part/ParticleSpawner.h"
#include "part/QuadBuilder.h"
#include "part/render/Renderer.h"
#include "spline/Table.h"
#include "spline/UniformSpline.h"

DATACOMPILE_REGISTER(datacompile::EmptyPointer<part::Renderer>);
DATACOMPILE_REGISTER(part::ParticleSystem);
DATACOMPILE_REGISTER(part::IEmitSurface);

namespace part {
namespace {

/// Times below this count as none.
constexpr float shortestTime = 0.0001f;
constexpr uint32_t spawnBatchSize = 64;

// A zero `dt` or period gives 0 rather than infinity, so that the drift or the timeline step
// vanishes.
float reciprocalOfTime(float seconds) {
    return std::fabs(seconds) < shortestTime ? 0 : 1 / seconds;
}

// Particles have a single scale, so an uneven one of 1, 3 and 2 counts as 3.
float largestAxisLength(math::Matrix43 const& matrix) {
    return std::max({length(matrix.rows[0]), length(matrix.rows[1]), length(matrix.rows[2])});
}

/// A missing curve is 1 everywhere.
float factorAt(math::spline::UniformSpline const* curve, float time) {
    return curve && curve->count != 0 ? math::interpolateTable(curve->values, curve->count, time) : 1;
}

} // namespace

AnimDirectionalParticleSystem::AnimDirectionalParticleSystem(ParticleBuffer& buffer, uint32_t maxParticles,
                                                             AnimDirectionalParams const& params,
                                                             gfx::SceneNode* node, Renderer& quadRenderer,
                                                             IEmitSurface* surface)
    : _params(params), _particleBuffer(buffer), _maxParticles(maxParticles) {
    material = quadRenderer.getMaterial();
    renderer = &quadRenderer;
    parentNode = node;
    emitSurface = surface;
    // The record's limit can only lower the one passed in: 200 against 1000 gives 200, while 0 or
    // less leaves 1000.
    if (params.maxParticlesCount > 0) {
        _maxParticles = std::min(_maxParticles, static_cast<uint32_t>(params.maxParticlesCount));
    }

    _texture.set(params.texture);
    if (_texture.get() && material && material->hasParameter(Renderer::textureParameter)) {
        material->setTextureRef(material->getValidIndex(Renderer::textureParameter), params.texture);
    }

    _timeController.setRange(params.playFrom > 0 ? params.playFrom : 0, params.playTo);
    _timeController.setPlayType(params.playType);
    _timeController.restart();
}

// A system outside the mask stands still, but counts as alive while it has particles or a running
// timeline.
bool AnimDirectionalParticleSystem::update(float dt, uint32_t mask) {
    if ((renderMask & mask) != 0 && !isStopped()) {
        _simulate(dt);
    }
    return !isStopped();
}

// Particles of the last play live on. Forgetting the emitter's position makes the first way zero,
// so that a node moved in the meantime doesn't smear births along its jump.
void AnimDirectionalParticleSystem::start() {
    _timeController.restart();
    _emissionCarry = std::max(_emissionCarry, leastFirstCarry);
    _hasEmitterPosition = false;
}

uint32_t AnimDirectionalParticleSystem::buildQuads(ParticleSortKey* keys, ParticleQuad* quads,
                                                   uint32_t firstIndex, cam::Camera const& camera) const {
    math::Frustum frustum;
    frustum.set(camera.getViewProjection());
    gfx::tex::Texture const* const texture = _texture.get();
    if (!texture || _params.frameCount == 0 || !frustum.testBox(_bounds)) {
        return 0;
    }
    return QuadBuilder(_params, *texture, _scale, camera).build(particles(), keys, quads, firstIndex);
}

std::span<ParticleState const> AnimDirectionalParticleSystem::particles() const {
    return {_runBegin, _runFrame == _particleBuffer.frameCounter() ? liveCount : 0};
}

void AnimDirectionalParticleSystem::_simulate(float dt) {
    // While its mask kept the system from being updated, others have written over its run.
    if (_particleBuffer.frameCounter() - _runFrame > 1) {
        liveCount = 0;
    }

    // Taken before the timeline moves on, so that the emission covers the interval that starts at
    // the old time.
    uint32_t const newCount =
        _timeController.isRunning() ? _takeEmissionCount(_timeController.getTime(), _emissionTime(dt)) : 0;
    _timeController.update(_timelineStep(dt));

    if (parentNode) {
        // Nobody else updates the root of an effect that isn't attached to anything.
        parentNode->updateWorldMatrix();
    }
    math::Matrix43 const& world = _worldMatrix();
    _scale = _params.scaleParticles ? largestAxisLength(world) : 1;
    math::Vector3 const way = _moveEmitter(world.translation());
    math::Vector3 const drift =
        _params.moveParticles ? way * (_params.speedInheritCoeff * reciprocalOfTime(dt)) : math::vZero;

    ParticleMover mover(_params, drift, _scale);
    ParticleBuffer::Writer writer(_particleBuffer);
    // The newborn are written before the survivors, which keeps the run youngest first and lets
    // the shortened span below cut off the oldest.
    _emit(newCount, way, dt, mover, writer);
    // When other systems have filled the buffer, the oldest particles go.
    mover.advance({_runBegin, std::min(liveCount, _particleBuffer.room())}, {.base = dt}, writer);

    _runBegin = writer.writePointer();
    _runFrame = _particleBuffer.frameCounter();
    liveCount = writer.count;
    writer.commit();
    _bounds = liveCount != 0 ? mover.bounds() : math::AABB{_emitterPosition, _emitterPosition};
}

bool AnimDirectionalParticleSystem::_hasFixedStep() const {
    return _params.useFixedTime && _params.fixedTime > shortestTime;
}

// With a period of 2 seconds, a `dt` of 0.02 moves the timeline by 0.01.
float AnimDirectionalParticleSystem::_timelineStep(float dt) const {
    return (_hasFixedStep() ? _params.fixedTime : dt) * reciprocalOfTime(_params.splinePeriod);
}

float AnimDirectionalParticleSystem::_emissionTime(float dt) const {
    // A timeline with a fixed step counts updates, and the last is a whole one.
    return _hasFixedStep() ? dt : dt * _timeController.shareBeforeEnd(_timelineStep(dt));
}

// The whole part of carry plus amount is born and the fraction is kept: from a carry of 0.001, an
// amount of 1.5 gives 1 particle and leaves 0.501, and the next 1.5 gives 2 and leaves 0.001.
uint32_t AnimDirectionalParticleSystem::_takeEmissionCount(float startTime, float dt) {
    // Emitters are tuned to an interval of real time, whatever the timeline's own step and direction are.
    float from = startTime;
    float to = startTime + dt;
    // This play type emits nothing outside 0 to 1: from 0.98 with a `dt` of 0.05, only the 0.02 up
    // to the end counts.
    if (_params.playType == TimeController::Playing) {
        from = std::clamp(from, 0.0f, 1.0f);
        to = std::clamp(to, 0.0f, 1.0f);
    }
    float const amount =
        math::spline::integrate(_params.spl_gl_intensity, from, to, to - from) * _params.intensity;
    // Written so that NaN is refused too, before it could stick in the carry.
    if (!(amount > 0)) {
        return 0;
    }

    float whole = 0;
    _emissionCarry = std::modf(_emissionCarry + amount, &whole);
    uint32_t const limit = std::min(_maxParticles, _particleBuffer.room());
    // Births beyond the limit are lost, not owed. With a limit of 80 and 70 alive, 10 more fit;
    // with 90 alive, the inner minimum makes the unsigned difference 0 instead of letting it wrap.
    return std::min(cstl::saturate<uint32_t>(whole), limit - std::min(liveCount, limit));
}

// Has to run just once an update, as it replaces the position from which the next way is measured.
math::Vector3 AnimDirectionalParticleSystem::_moveEmitter(math::Vector3 const& position) {
    math::Vector3 const way = _hasEmitterPosition ? position - _emitterPosition : math::vZero;
    _emitterPosition = position;
    _hasEmitterPosition = true;
    return way;
}

void AnimDirectionalParticleSystem::_emit(uint32_t count, math::Vector3 const& way, float dt,
                                          ParticleMover& mover, ParticleBuffer::Writer& writer) const {
    if (count == 0) {
        return;
    }
    float const curveTime = _timeController.isRunning() ? _timeController.getTime() : 0;
    ParticleSpawner const spawner{_params, _worldMatrix(), emitSurface,
                                  factorAt(_params.spl_gl_speed, curveTime), _scale};

    // The births are spread over the frame, so that a fast emitter leaves an even trail.
    math::Vector3 const wayStep = way / static_cast<float>(count);
    float const timeStep = dt / static_cast<float>(count);
    ParticleState batch[spawnBatchSize];
    // Batches keep the stack array small: 150 births make 64, 64 and 22. `first + i` and
    // `firstStep` count on across them, so the trail has no seam where a batch ends.
    for (uint32_t first = 0; first < count; first += spawnBatchSize) {
        uint32_t const size = std::min(count - first, spawnBatchSize);
        for (uint32_t i = 0; i < size; ++i) {
            batch[i] = spawner.spawn(wayStep * static_cast<float>(first + i));
        }
        mover.advance({batch, size}, {.step = timeStep, .firstStep = first}, writer);
    }
}

math::Matrix43 const& AnimDirectionalParticleSystem::_worldMatrix() const {
    return parentNode ? parentNode->getWorldMatrix() : math::mIdentity;
}

} // namespace part
