#pragma once

#include "cstl/TypeId.h"
#include "cstl/WeakHandle.h"

#include <cstdint>

namespace gfx {
class Material;
class SceneNode;
} // namespace gfx

namespace part {

class IEmitSurface;
class Renderer;
struct AnimDirectionalParams;

/// The render mask that shares a bit with every other but 0.
inline constexpr uint32_t everyMaskBit = UINT32_MAX;

/// One running emitter and its particles. `ParticlesManager` makes and owns it; it owns nothing itself.
/// UI thread only.
class ParticleSystem : public cstl::HandleTarget<ParticleSystem> {
public:
    static constexpr int32_t noManager = -1;

    ParticleSystem(ParticleSystem const&) = delete;
    ParticleSystem& operator=(ParticleSystem const&) = delete;
    virtual ~ParticleSystem() = default;

    /// Emits and moves the particles, if `renderMask` shares a bit with `mask`. False once it has stopped.
    virtual bool update(float dt, uint32_t mask) = 0;

    /// True when it emits no more and its last particle has died.
    virtual bool isStopped() const = 0;
    /// Runs the timeline from its start. A new system runs already.
    virtual void start() = 0;
    /// Ends the emission, and lets the particles live out their time.
    virtual void startStopping() = 0;

    virtual AnimDirectionalParams const& getParams() const = 0;

    bool hasNoEmitSurface() const { return emitSurface == nullptr; }
    rtti::TypeId getTypeId() const { return rtti::typeId<ParticleSystem>; }

    uint32_t liveCount = 0;
    gfx::Material* material = nullptr;
    Renderer* renderer = nullptr;
    /// Places the emitter. Null stands for the origin.
    gfx::SceneNode* parentNode = nullptr;
    /// Null when the particles start at the node's own position.
    IEmitSurface* emitSurface = nullptr;
    int32_t managerIndex = noManager;
    uint32_t renderMask = 0;

protected:
    ParticleSystem() = default;
};

} // namespace part
