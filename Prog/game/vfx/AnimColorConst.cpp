/*
 * Holds a fixed tint on an asset's materials by writing it again on every timer tick, until it is
 * destroyed or the materials are gone. The first write comes with the first tick after creation,
 * not in the constructor.
 */
#include "game/vfx/AnimColorConst.h"

#include "game/gm/FrameEvents.h"

namespace vfx {

AnimColorConst* AnimColorConst::create(asset::AssetRef const& target, gfx::Color const& colour) {
    return _create(collectMaterials(target, animColorParameter), colour);
}

AnimColorConst* AnimColorConst::createForSubMesh(asset::AssetRef const& target, char const* subMeshName,
                                                 gfx::Color const& colour) {
    return _create(collectSubMeshMaterials(target, subMeshName, animColorParameter), colour);
}

AnimColorConst* AnimColorConst::_create(MaterialList materials, gfx::Color const& colour) {
    return materials.empty() ? nullptr : new AnimColorConst(std::move(materials), colour);
}

AnimColorConst::AnimColorConst(MaterialList materials, gfx::Color const& colour)
    : _materials(std::move(materials)), _colour(colour) {
    TimerEvent::instance()->connect(this, &AnimColorConst::update);
}

AnimColorConst::~AnimColorConst() {
    // An alpha of zero means no tint. Clearing it here covers each way the effect can end, and
    // materials that have gone are skipped.
    _materials.set(math::v4Zero);
    TimerEvent::instance()->disconnect(this, &AnimColorConst::update);
}

void AnimColorConst::update(float) {
    // Repeating the write restores the tint when another effect has set the same parameter since
    // the last tick.
    _materials.set({_colour.r, _colour.g, _colour.b, _colour.a});
    if (_materials.empty()) {
        destroy();
    }
}

} // namespace vfx
