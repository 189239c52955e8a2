/*
 * Handles the life of the cameras, lights and effect links that come with an asset: relocation on
 * loading, cloning, effect creation and destruction. The defaulted destructor frees none of them,
 * so destroyMembers has to be called for that.
 */
#include "asset/AssetData.h"

#include "asset/AssetManager.h"
#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(asset::AssetRoot);
DATACOMPILE_REGISTER(asset::AssetData);

namespace asset {

using datainstance::cloneRef;
using datainstance::destroyRef;

AssetData::AssetData(datacompile::Input& in) {
    in.relocate(cameras);
    in.relocate(lights);
    in.relocate(vfxLinks);
    in.record(this);
}

AssetData::AssetData(AssetData const& source, datainstance::PointerTranslator& translator)
    : cameras(cloneRef(source.cameras, translator)),
      lights(cloneRef(source.lights, translator)),
      vfxLinks(cloneRef(source.vfxLinks, translator)) {}

void AssetData::destroyMembers(datainstance::PointerTranslator& translator) {
    destroyRef(vfxLinks, translator);
    destroyRef(cameras, translator);
    destroyRef(lights, translator);
}

void AssetData::createVfxLinks() {
    // Without links the range is empty, so the loop does nothing.
    for (VfxLink* link : allVfxLinks()) {
        link->create();
    }
}

void AssetData::destroyVfxLinks() {
    for (VfxLink* link : allVfxLinks()) {
        link->destroy();
    }
}

void AssetData::onRelease(AssetRoot const& root) {
    // An asset may be released when there is no manager; there are then no scenes to take it from.
    if (AssetManager* const manager = AssetManager::instance()) {
        manager->removeFromAllScenes(root);
    }
}

} // namespace asset
