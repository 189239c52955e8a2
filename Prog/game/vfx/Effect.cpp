/*
 * Keeps a list of all living effects, so that those left over can be freed together.
 */
#include "game/vfx/Effect.h"

namespace vfx {
namespace {

constinit cstl::ExclusiveBidirectionalList<Effect> livingEffects;

} // namespace

Effect::Effect() {
    livingEffects.push_back(*this);
}

Effect::~Effect() {
    livingEffects.erase(*this);
}

void Effect::destroyRemaining() {
    // Taking each effect off the list first lets the loop end even when its deletion is deferred.
    while (Effect* const effect = livingEffects.pop_front()) {
        effect->destroy();
    }
}

} // namespace vfx
