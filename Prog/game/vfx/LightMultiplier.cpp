/*
 * Sets `addAmbient` on an asset's materials once at creation, and keeps a list of lights to settle
 * overlaps.
 */
#include "game/vfx/LightMultiplier.h"

namespace vfx {

LightMultiplier* LightMultiplier::create(asset::AssetRef const& target, float value) {
    MaterialList materials = collectMaterials(target, "addAmbient");
    return materials.empty() ? nullptr : new LightMultiplier(std::move(materials), value);
}

LightMultiplier::LightMultiplier(MaterialList materials, float value)
    : _materials(std::move(materials)), _value(value) {
    _materials.set(_value);
    _lights.push_back(*this);
}

LightMultiplier::~LightMultiplier() {
    _materials.set(0.0f);
    _lights.erase(*this);
    // The reset also wiped other lights on shared materials. Writing them again from oldest to
    // newest lets the latest win.
    for (LightMultiplier const& light : _lights) {
        light._materials.set(light._value);
    }
}

} // namespace vfx
