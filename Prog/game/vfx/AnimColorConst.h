#pragma once

#include "game/vfx/Effect.h"
#include "game/vfx/MaterialList.h"
#include "gfx/Color.h"

namespace vfx {

/// Tints an asset on every tick, as strongly as the colour's alpha says. `destroy` takes the tint away. It
/// frees itself when the asset goes.
class AnimColorConst final : public Effect, public cstl::HandleTarget<AnimColorConst> {
public:
    /// Both give null when no material can be tinted.
    static AnimColorConst* create(asset::AssetRef const& target, gfx::Color const& colour);
    static AnimColorConst* createForSubMesh(asset::AssetRef const& target, char const* subMeshName,
                                            gfx::Color const& colour);

    void update(float dt);

private:
    static AnimColorConst* _create(MaterialList materials, gfx::Color const& colour);

    AnimColorConst(MaterialList materials, gfx::Color const& colour);
    ~AnimColorConst() override;

    MaterialList _materials;
    gfx::Color _colour;
};

} // namespace vfx
