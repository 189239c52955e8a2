#pragma once

#include "game/vfx/Effect.h"
#include "game/vfx/MaterialList.h"

namespace vfx {

/// Adds to the ambient light on an asset, from its creation until `destroy`.
class LightMultiplier final : public Effect, public cstl::HandleTarget<LightMultiplier> {
public:
    /// Null when no material takes such light.
    static LightMultiplier* create(asset::AssetRef const& target, float value);

private:
    LightMultiplier(MaterialList materials, float value);
    ~LightMultiplier() override;

    MaterialList _materials;
};

} // namespace vfx
