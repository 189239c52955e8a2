#pragma once

#include "asset/IEffectSystem.h"
#include "cstl/Singleton.h"

namespace vfx {

/// Supplies the effect links of assets with particle effects, and frees the effects that are left when it
/// stops. It starts after the emitter library, and before assets and action points.
class EffectSystem final : public cstl::Singleton<EffectSystem>, private asset::IEffectSystem {
public:
    EffectSystem();
    ~EffectSystem();

private:
    Particle* create(char const* emitterName) override;
    void destroy(Particle& effect) override;
    gfx::SceneNode& nodeOf(Particle& effect) override;
    void play(Particle& effect) override;
    void stop(Particle& effect) override;
};

} // namespace vfx
