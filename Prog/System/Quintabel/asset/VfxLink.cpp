/*
 * Ties a particle effect to an asset's node through whichever `IEffectSystem` is current. Loading
 * and cloning set up only the node and the name; `create` must run before `play` and `stop` have
 * any effect.
 */
#include "asset/VfxLink.h"

#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"
#include "ovs/Log.h"

DATACOMPILE_REGISTER(asset::VfxLink);

namespace asset {

VfxLink::VfxLink(datacompile::Input& in) {
    in.relocate(node);
    in.relocateString(emitterName);
    in.record(this);
}

VfxLink::VfxLink(VfxLink const& source, datainstance::PointerTranslator& translator)
    : node(datainstance::cloneRef(source.node, translator)), emitterName(source.emitterName) {}

void VfxLink::destroyMembers(datainstance::PointerTranslator& translator) {
    // The effect has to be detached while the node it hangs on still exists.
    destroy();
    datainstance::destroyRef(node, translator);
}

void VfxLink::create() {
    IEffectSystem* const effects = IEffectSystem::current;
    // Drops an earlier effect, so that calling `create` again doesn't leave two on the node.
    destroy();
    particle = effects ? effects->create(emitterName) : nullptr;
    if (!particle) {
        OVS_LOG_ERROR("VfxLink") << "Failed to find particle effect with name " << emitterName;
        return;
    }
    effects->nodeOf(*particle).attachTo(*node);
    effects->stop(*particle);
}

void VfxLink::destroy() {
    // The pointer is cleared first, so a second call finds nothing to do. If the effect system is
    // gone, its effects went with it and the pointer is merely forgotten.
    vfx::Particle* const effect = std::exchange(particle, nullptr);
    if (IEffectSystem* const effects = IEffectSystem::current; effects && effect) {
        effects->nodeOf(*effect).detach();
        effects->destroy(*effect);
    }
}

void VfxLink::play() {
    if (particle && IEffectSystem::current) {
        IEffectSystem::current->play(*particle);
    }
}

void VfxLink::stop() {
    if (particle && IEffectSystem::current) {
        IEffectSystem::current->stop(*particle);
    }
}

} // namespace asset
