/*
 * Finds the materials of an asset that have a given shader parameter, and writes values to that
 * parameter later. The index is looked up once, when a material is added, and kept beside a weak
 * pointer. Each use checks that pointer, so a list may outlive its asset.
 */
#include "game/vfx/MaterialList.h"

#include "asset/AssetData.h"
#include "asset/AssetRef.h"
#include "gfx/Material.h"
#include "mesh/Mesh.h"

#include <algorithm>
#include <cstring>

namespace vfx {

void MaterialList::add(mesh::SubMesh const& subMesh, char const* parameterName) {
    for (gfx::RenderItem const& item : subMesh.renderItems()) {
        // `getValidIndex` is asked only for a parameter that is known to be there.
        if (item.material->hasParameter(parameterName)) {
            _targets.push_back({item.material, item.material->getValidIndex(parameterName)});
        }
    }
}

bool MaterialList::empty() const {
    // True for a list that never had a target, and for one whose materials have all gone. One
    // living material is enough to make it false.
    return std::ranges::none_of(_targets, [](Target const& target) { return bool(target.material); });
}

void MaterialList::set(float value) const {
    for (Target const& target : _targets) {
        if (target.material) {
            target.material->setFloats(target.parameterIndex, &value, 1);
        }
    }
}

void MaterialList::set(math::Vector4 const& value) const {
    for (Target const& target : _targets) {
        if (target.material) {
            target.material->setVector4(target.parameterIndex, value);
        }
    }
}

MaterialList collectMaterials(asset::AssetRef const& target, char const* parameterName) {
    MaterialList materials;
    // An asset without data gives an empty list, which the effects' factories turn into null.
    if (asset::AssetRoot const* const root = target.getAssetData()) {
        for (mesh::SubMesh const& subMesh : root->mesh->subMeshes) {
            materials.add(subMesh, parameterName);
        }
    }
    return materials;
}

MaterialList collectSubMeshMaterials(asset::AssetRef const& target, char const* subMeshName,
                                     char const* parameterName) {
    MaterialList materials;
    asset::AssetRoot const* const root = target.getAssetData();
    // A name beyond the limit is treated like an unknown one, and isn't passed on to the search.
    if (root && std::strlen(subMeshName) <= asset::AssetRef::maxNameLength) {
        if (mesh::SubMesh const* const subMesh = root->mesh->findSubMesh(subMeshName)) {
            materials.add(*subMesh, parameterName);
        }
    }
    return materials;
}

} // namespace vfx
