/*
 * Keeps an asset's entry, mesh and lights in step, and draws all members in one go. `_assets` and
 * `_meshes` have the same capacity and change together, so `isFull` needs to check only the first.
 */
#include "asset/detail/Scene.h"

#include "anim/Network.h"
#include "gfx/rhw/Device.h"

namespace asset::detail {

bool Scene::contains(AssetRoot const& asset) const {
    return std::ranges::find(_assets, &asset) != _assets.end();
}

void Scene::add(AssetRoot const& asset, bool withLights) {
    _assets.push_back(&asset);
    _meshes.append(*asset.mesh);
    if (asset.mesh->network) {
        asset.mesh->network->reset();
    }
    if (withLights) {
        _lights.addLights(asset.data->lights);
    }
}

bool Scene::remove(AssetRoot const& asset) {
    auto const found = std::ranges::find(_assets, &asset);
    if (found == _assets.end()) {
        return false;
    }
    _assets.eraseUnordered(found);
    _meshes.erase(*asset.mesh);
    // Whether the asset was added with lights isn't recorded, so their removal is requested either
    // way.
    _lights.removeLights(asset.data->lights);
    return true;
}

void Scene::render(gfx::rhw::Device& device, cam::Camera const& camera) {
    device.resetRenderTargets();
    _lights.apply(&camera);
    _queue.collect(_meshes);

    device.setRenderTarget(device.getBackBufferTarget(), device.getDefaultDepthTarget());
    // Only depth is cleared. The colours already in the back buffer remain, and this scene covers
    // them whatever their depth was.
    device.clear(device.ClearDepth, 0, 1, 0);
    _queue.drawOpaque(camera);
    _queue.drawTransparent(camera);

    device.resetRenderTargets();
    // Without this, the next frame would add its items to those of this one.
    _queue.end();
}

} // namespace asset::detail
