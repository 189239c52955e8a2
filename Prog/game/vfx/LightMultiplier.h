#pragma once

#include "cstl/SafeExclusiveBDList.h"
#include "game/vfx/Effect.h"
#include "game/vfx/MaterialList.h"

namespace vfx {

/// Adds to the ambient light on an asset, from its creation until `destroy`. Of several lights on one
/// material the latest counts.
class LightMultiplier final : public Effect,
                              public cstl::HandleTarget<LightMultiplier>,
                              public cstl::SafeExclusiveBDList<LightMultiplier>::Item {
public:
    /// Null when no material takes such light.
    static LightMultiplier* create(asset::AssetRef const& target, float value);

private:
    LightMultiplier(MaterialList materials, float value);
    ~LightMultiplier() override;

    static inline cstl::SafeExclusiveBDList<LightMultiplier> _lights;

    MaterialList _materials;
    float const _value;
};

} // namespace vfx
