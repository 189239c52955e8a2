#include "game/vfx/LightMultiplier.h"

namespace vfx {

LightMultiplier* LightMultiplier::create(asset::AssetRef const& target, float value) {
    MaterialList materials = collectMaterials(target, "addAmbient");
    return materials.empty() ? nullptr : new LightMultiplier(std::move(materials), value);
}

LightMultiplier::LightMultiplier(MaterialList materials, float value) : _materials(std::move(materials)) {
    _materials.set(value);
}

LightMultiplier::~LightMultiplier() {
    _materials.set(0.0f);
}

} // namespace vfx
