/*
 * Shows a loaded asset at the point by handing it to the main scene. `render` moves the asset's
 * root and, the first time, adds it to the scene. `_inScene` remembers that, so that each adding
 * is matched by one removal.
 */
#include "game/ap/drawing/AssetDrawing.h"

#include "asset/AssetManager.h"

namespace ap::drawing {

ComponentPtr<AssetDrawing> AssetDrawing::create(char const* name, Placement const& placement) {
    asset::AssetManager* const assets = asset::AssetManager::instance();
    if (!assets || !assets->load(name)) {
        return nullptr;
    }
    std::unique_ptr<asset::AssetRef> asset(assets->getAsset(name));
    return asset ? makeComponent<AssetDrawing>(std::move(asset), placement) : nullptr;
}

AssetDrawing::AssetDrawing(std::unique_ptr<asset::AssetRef> asset, Placement const& placement)
    : SceneDrawing(placement), _asset(std::move(asset)) {}

AssetDrawing::~AssetDrawing() {
    // The scene was given a bare pointer, so the asset must leave before `_asset` frees it.
    leaveScene();
}

void AssetDrawing::disappear() {
    // There is no animation to wait for, so the end is reported in the same call.
    leaveScene();
    _reportFinished();
}

void AssetDrawing::render() {
    // Placed before it is added, so that it doesn't show elsewhere first.
    if (gfx::SceneNode* const root = _asset->getRoot()) {
        _place(*root, Facing::Ahead);
    }
    if (!std::exchange(_inScene, true)) {
        asset::AssetManager::instance()->addToScene(_asset.get(), asset::SCENE_ID_SCENE, false);
    }
}

void AssetDrawing::leaveScene() {
    // The manager may be gone already when the drawing is destroyed.
    asset::AssetManager* const assets = asset::AssetManager::instance();
    if (std::exchange(_inScene, false) && assets) {
        assets->removeFromScene(_asset.get(), asset::SCENE_ID_SCENE);
    }
}

} // namespace ap::drawing
