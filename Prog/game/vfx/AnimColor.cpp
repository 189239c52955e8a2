/*
 * Writes a colour to the `animColor` parameter of an asset's materials on every timer tick, with
 * an alpha read from a curve. The factories collect the materials, and the object then lives on
 * its two event connections until `update` or the closing of the Lua state ends it.
 */
#include "game/vfx/AnimColor.h"

#include "game/gm/FrameEvents.h"
#include "lua/system/System.h"

namespace vfx {

AnimColor* AnimColor::create(asset::AssetRef const& target, gfx::Color const& colour, float duration,
                             SplineTable const& spline) {
    return _create(collectMaterials(target, animColorParameter), colour, duration, spline);
}

AnimColor* AnimColor::createForSubMesh(asset::AssetRef const& target, char const* subMeshName,
                                       gfx::Color const& colour, float duration, SplineTable const& spline) {
    return _create(collectSubMeshMaterials(target, subMeshName, animColorParameter), colour, duration,
                   spline);
}

AnimColor* AnimColor::_create(MaterialList materials, gfx::Color const& colour, float duration,
                              SplineTable const& spline) {
    // Without this check an animator with nothing to tint would be made, only to end on its first
    // tick.
    return materials.empty() ? nullptr : new AnimColor(std::move(materials), colour, duration, spline);
}

AnimColor::AnimColor(MaterialList materials, gfx::Color const& colour, float duration,
                     SplineTable const& spline)
    : _materials(std::move(materials)),
      _colour(colour),
      _duration(duration),
      _spline(&spline),
      _keys(spline) {
    TimerEvent::instance()->connect(this, &AnimColor::update);
    lua::system::stateClosingEvent().connect(this, &AnimColor::_onStateClosing);
}

AnimColor::~AnimColor() {
    lua::system::stateClosingEvent().disconnect(this, &AnimColor::_onStateClosing);
    TimerEvent::instance()->disconnect(this, &AnimColor::update);
}

void AnimColor::update(float dt) {
    if (_spline) {
        // Copying on each tick picks up tables that the script has exchanged. Once the script's
        // object is gone, the last copy goes on serving.
        _keys = *_spline.get();
    }
    _elapsed += dt;
    // With a duration of 2, an elapsed time of 0.5 reads the curve at 0.25. The last tick can read
    // beyond 1, as 2.1 / 2 = 1.05.
    _materials.set({_colour.r, _colour.g, _colour.b, _keys.valueAt(_elapsed / _duration)});
    // A duration of 0 ends here after one write. `destroy` may free the object at once, so nothing
    // may follow it.
    if (!(_elapsed < _duration) || _materials.empty()) {
        destroy();
    }
}

void AnimColor::_onStateClosing() {
    // The destructor leaves the tint in place for an effect that has run its time, so it has to be
    // cleared here.
    _materials.set(math::v4Zero);
    destroy();
}

} // namespace vfx
