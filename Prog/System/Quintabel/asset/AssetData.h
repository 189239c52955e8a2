#pragma once

#include "asset/VfxLink.h"
#include "gfx/camera/SceneCamera.h"
#include "gfx/light/LightSource.h"
#include "mesh/CustomMesh.h"

namespace asset {

class AssetData;

/// The root of an asset file, or of a clone.
using AssetRoot = mesh::CustomMesh<AssetData>;

/// What an asset carries beside its mesh.
class AssetData {
public:
    using VfxLinks = gfx::tools::NameFinder<VfxLink>;

    explicit AssetData(datacompile::Input& in);
    /// The copy has no effects until `createVfxLinks`.
    AssetData(AssetData const& source, datainstance::PointerTranslator& translator);
    virtual ~AssetData() = default;

    void destroyMembers(datainstance::PointerTranslator& translator);

    /// In the order of their nodes' names.
    VfxLinks::Range allVfxLinks() const {
        return vfxLinks ? vfxLinks->findPrefixRange("") : VfxLinks::Range();
    }
    void createVfxLinks();
    void destroyVfxLinks();

    /// Takes an asset that is about to be freed out of the scenes.
    static void onRelease(AssetRoot const& root);

    /// Any of these may be null.
    gfx::tools::NameFinder<gfx::camera::SceneCamera>* cameras;
    gfx::tools::NameFinder<gfx::light::LightSource>* lights;
    /// By the names of their nodes.
    VfxLinks* vfxLinks;
};

IMAGE_LAYOUT(AssetData, 16, (cameras, 4), (lights, 8), (vfxLinks, 12));
IMAGE_LAYOUT(AssetRoot, 16, (mesh, 0), (data, 4));

} // namespace asset
