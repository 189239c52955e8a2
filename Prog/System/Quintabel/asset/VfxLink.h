#pragma once

#include "asset/IEffectSystem.h"
#include "gfx/SceneNode.h"

namespace asset {

/// A particle effect that hangs on a node of an asset.
struct VfxLink {
    explicit VfxLink(datacompile::Input& in);
    /// Shares the name, and starts without an effect.
    VfxLink(VfxLink const& source, datainstance::PointerTranslator& translator);

    void destroyMembers(datainstance::PointerTranslator& translator);

    /// Makes the effect, stopped, as the node's last child. Logs when there is no such emitter.
    void create();
    void destroy();

    /// Both skip a link without an effect.
    void play();
    void stop();

    /// Image hooks.
    bool _Validator() const { return node && emitterName; }
    void _Destructor() { destroy(); }

    gfx::SceneNode* node;
    /// The name of an emitter, or the start of several.
    char const* emitterName;
    vfx::Particle* particle = nullptr;
};

IMAGE_LAYOUT(VfxLink, 12, (node, 0), (emitterName, 4), (particle, 8));

} // namespace asset
