/*
 * Runs the systems over one shared particle buffer and draws their particles as one sorted batch.
 * `beginFrame` switches the buffer's blocks and stamps the frame, and `update` checks that stamp
 * before the systems write. For drawing, the systems append their quads and keys to common arrays;
 * the keys alone are sorted, and each quad is then copied once to its final place.
 */
#include "part/ParticlesManager.h"

#include "gfx/rhw/Device.h"
#include "ovs/Log.h"
#include "part/DepthSort.h"

namespace part {
namespace {

constexpr uint32_t systemsGranule = 16;

uint32_t deviceFrame() {
    return gfx::rhw::Device::instance()->getFrameIndex();
}

} // namespace

// The stamp starts one frame behind, so the first `beginFrame` switches blocks even in the frame
// of construction. Until then the buffer has no room.
ParticlesManager::ParticlesManager(uint32_t maxSystems, uint32_t maxParticles, uint32_t renderCapacity)
    : _renderer(renderCapacity != 0 ? renderCapacity : maxParticles),
      _particleBuffer(maxParticles),
      _sortKeys(mem::defaultPool(), maxParticles, mem::uninitialised),
      _sortScratch(mem::defaultPool(), _sortKeys.size(), mem::uninitialised),
      _quadRecords(mem::defaultPool(), _sortScratch.size(), mem::uninitialised),
      _frameStamp(deviceFrame() - 1) {
    // Each array is sized by the one before, so the last is empty if memory ran out. Then there are no
    // systems.
    if (!_quadRecords.empty()) {
        // Rounds up to whole granules: 20 systems give 35 / 16 = 2 granules, so 32.
        _systems.setCapacity((maxSystems + systemsGranule - 1) / systemsGranule * systemsGranule);
    }
}

ParticlesManager::~ParticlesManager() {
    while (!_systems.empty()) {
        destroySystem(_systems.back());
    }
}

ParticleSystem* ParticlesManager::createSystem(uint32_t maxParticles, AnimDirectionalParams const& params,
                                               gfx::SceneNode* parentNode, IEmitSurface* emitSurface,
                                               uint32_t renderMask) {
    // Checked before anything is created, so that the new system surely finds a place. This also
    // catches a manager whose arrays got no memory.
    if (_systems.full()) {
        OVS_LOG_ERROR("ParticlesManager") << "Number of living particle systems exceeded available space";
        return nullptr;
    }
    auto* const system = mem::create<AnimDirectionalParticleSystem>(
        mem::defaultPool(), _particleBuffer, maxParticles, params, parentNode, _renderer, emitSurface);
    if (system) {
        system->renderMask = renderMask;
        system->managerIndex = static_cast<int32_t>(_systems.size());
        _systems.push_back(system);
    }
    return system;
}

void ParticlesManager::destroySystem(ParticleSystem* system) {
    // The index is read from the system, which must therefore still exist. `noManager` becomes the
    // largest unsigned number and fails the range check.
    auto const index = static_cast<uint32_t>(system->managerIndex);
    if (index >= _systems.size() || _systems[index] != system) {
        return;
    }
    // The last system learns its new index before it moves: with five systems, destroying number 1
    // makes number 4 the new number 1. If the system is itself the last, this changes nothing.
    _systems.back()->managerIndex = system->managerIndex;
    _systems.eraseUnordered(&_systems[index]);
    mem::destroy(mem::defaultPool(), system);
}

void ParticlesManager::beginFrame() {
    // A second switch in the same frame would empty the block that holds the particles of the
    // frame before, which the systems still need.
    if (uint32_t const frame = deviceFrame(); frame != _frameStamp) {
        _frameStamp = frame;
        _particleBuffer.switchBlocks();
    }
}

void ParticlesManager::update(float dt, uint32_t mask) {
    if (_frameStamp != deviceFrame()) {
        return;
    }
    for (AnimDirectionalParticleSystem* const system : _systems) {
        system->update(dt, mask);
    }
}

void ParticlesManager::render(cam::Camera const& camera, uint32_t mask) {
    if (uint32_t const count = collectQuads(camera, mask)) {
        _renderer.draw(0, count, camera);
    }
}

uint32_t ParticlesManager::collectQuads(cam::Camera const& camera, uint32_t mask) {
    uint32_t count = 0;
    for (AnimDirectionalParticleSystem const* const system : _systems) {
        if (system->liveCount != 0 && (system->renderMask & mask) != 0) {
            // The running count is also the index of the system's first quad: after a system with
            // 30 quads, the next one's keys start at 30.
            count += system->buildQuads(_sortKeys.data() + count, _quadRecords.data() + count, count, camera);
        }
    }
    if (count == 0) {
        return 0;
    }
    _flush(camera, count);
    return _renderer.getParticleCount();
}

void ParticlesManager::_flush(cam::Camera const& camera, uint32_t count) {
    // The sorted keys may lie in either array, so they are read through the result alone.
    ParticleSortKey const* key = sortFarToNear(_sortKeys.span().first(count), _sortScratch.data()).data();
    _renderer.begin();
    _renderer.beginBatch(camera);
    // Fills as many places as the renderer gives, starting with the farthest, so a shortage costs
    // the nearest particles.
    for (ParticleQuad& quad : _renderer.append(count)) {
        quad = _quadRecords[key++->quadIndex];
    }
    _renderer.endBatch();
}

} // namespace part
