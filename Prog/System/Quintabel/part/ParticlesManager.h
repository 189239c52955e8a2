#pragma once

#include "cstl/ArrayPooled.h"
#include "part/AnimDirectionalParticleSystem.h"
#include "part/render/renderers/ScreenAlignedRenderer.h"

namespace part {

/// Owns the particle systems, their buffer and their renderer. Each frame: `beginFrame`, `update`, `render`;
/// none of them allocates. It needs the graphics device. UI thread only.
class ParticlesManager {
public:
    /// `maxSystems` is rounded up to a multiple of 16. `renderCapacity` is the number of particles that a
    /// frame can show, or 0 for all.
    ParticlesManager(uint32_t maxSystems, uint32_t maxParticles, uint32_t renderCapacity = 0);
    /// Destroys the systems that are left, but not their nodes.
    ~ParticlesManager();

    /// Null, with an error logged, when there are too many. The node and the surface may be null; whatever is
    /// passed must outlive the system.
    ParticleSystem* createSystem(uint32_t maxParticles, AnimDirectionalParams const& params,
                                 gfx::SceneNode* parentNode, IEmitSurface* emitSurface, uint32_t renderMask);
    /// Leaves a system that it doesn't hold alone. The last system takes the place that becomes free.
    void destroySystem(ParticleSystem* system);

    /// Acts once for each frame that the device presents.
    void beginFrame();
    /// Does nothing in a frame that has not begun.
    void update(float dt, uint32_t mask);
    /// Draws the particles of all systems together, from far to near. If they are too many, the nearest are
    /// left out.
    void render(cam::Camera const& camera, uint32_t mask);

    /// The first half of `render`: builds and sorts the quads, and hands them to the renderer. Gives their
    /// number; with none, the renderer is left as it was.
    uint32_t collectQuads(cam::Camera const& camera, uint32_t mask);

    std::span<AnimDirectionalParticleSystem* const> systems() const {
        return {_systems.data(), _systems.size()};
    }
    ios::ScreenAlignedRenderer const& renderer() const { return _renderer; }

private:
    void _flush(cam::Camera const& camera, uint32_t count);

    ios::ScreenAlignedRenderer _renderer;
    ParticleBuffer _particleBuffer;
    /// Each has room for a whole block of the buffer.
    mem::PoolArray<ParticleSortKey> _sortKeys;
    mem::PoolArray<ParticleSortKey> _sortScratch;
    mem::PoolArray<ParticleQuad> _quadRecords;
    cstl::ArrayPooled<AnimDirectionalParticleSystem*> _systems;
    /// The device's frame index at the latest `beginFrame`.
    uint32_t _frameStamp;
};

} // namespace part
