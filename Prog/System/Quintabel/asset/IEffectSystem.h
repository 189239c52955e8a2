#pragma once

namespace gfx {
class SceneNode;
}

namespace vfx {
class Particle;
}

namespace asset {

/// What assets need of the particle effects, which lie above them. UI thread.
class IEffectSystem {
public:
    /// Set by the particle system for as long as it runs. Without one, no effect is found.
    static inline IEffectSystem* current = nullptr;

    /// An effect of every emitter whose name starts with `emitterName`; null when there is none. It must live
    /// until `destroy`, or until `current` is cleared.
    virtual vfx::Particle* create(char const* emitterName) = 0;
    virtual void destroy(vfx::Particle& effect) = 0;

    virtual gfx::SceneNode& nodeOf(vfx::Particle& effect) = 0;
    /// Without a completion callback.
    virtual void play(vfx::Particle& effect) = 0;
    virtual void stop(vfx::Particle& effect) = 0;

protected:
    ~IEffectSystem() = default;
};

} // namespace asset
