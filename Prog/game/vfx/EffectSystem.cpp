/*
 * Forwards the asset system's effect calls to `Particle`, and is reachable through `current` while
 * it lives.
 */
#include "game/vfx/EffectSystem.h"

#include "game/vfx/Particle.h"

namespace vfx {

EffectSystem::EffectSystem() {
    current = this;
}

EffectSystem::~EffectSystem() {
    // Cleared first, so that nobody finds this system while the remaining effects are being freed.
    current = nullptr;
    Effect::destroyRemaining();
}

Particle* EffectSystem::create(char const* emitterName) {
    return Particle::create(emitterName);
}

void EffectSystem::destroy(Particle& effect) {
    effect.destroy();
}

gfx::SceneNode& EffectSystem::nodeOf(Particle& effect) {
    return effect.getRoot();
}

void EffectSystem::play(Particle& effect) {
    effect.play();
}

void EffectSystem::stop(Particle& effect) {
    effect.stop();
}

} // namespace vfx
