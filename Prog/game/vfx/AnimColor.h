#pragma once

#include "game/vfx/Effect.h"
#include "game/vfx/MaterialList.h"
#include "game/vfx/SplineTable.h"
#include "gfx/Color.h"

namespace vfx {

/// Tints an asset for a time, as strongly as a curve says. It frees itself when the time is over, and the
/// materials keep the last value; when the asset goes; or when the Lua state closes, which takes the tint
/// away.
class AnimColor final : public Effect, public cstl::HandleTarget<AnimColor> {
public:
    /// Both give null when no material can be tinted. The colour's alpha is not used. The curve runs from 0
    /// to 1 over the duration, and need not outlive the animator.
    static AnimColor* create(asset::AssetRef const& target, gfx::Color const& colour, float duration,
                             SplineTable const& spline);
    static AnimColor* createForSubMesh(asset::AssetRef const& target, char const* subMeshName,
                                       gfx::Color const& colour, float duration, SplineTable const& spline);

    void update(float dt);

private:
    static AnimColor* _create(MaterialList materials, gfx::Color const& colour, float duration,
                              SplineTable const& spline);

    AnimColor(MaterialList materials, gfx::Color const& colour, float duration, SplineTable const& spline);
    ~AnimColor() override;

    void _onStateClosing();

    MaterialList _materials;
    gfx::Color _colour;
    float _duration;
    float _elapsed = 0;
    /// The script's object, whose tables may be exchanged while it lives; and the tables that it had last.
    cstl::WeakPtr<SplineTable const> _spline;
    SplineTable _keys;
};

} // namespace vfx
