/*
 * Keeps the loaded assets and shows them in a fixed set of scenes. load and unload work by file
 * name, while the scene calls take an AssetRef from getAsset and a scene id, both checked by
 * _sceneFor. Each frame, update advances the animations and then the world matrices, and render
 * draws the scenes. Scenes refer to assets that they do not keep alive, so an asset must leave
 * them before it is freed.
 */
#include "asset/AssetManager.h"

#include "anim/Network.h"
#include "asset/detail/Scene.h"
#include "datamng/LoadFile.h"
#include "gfx/rhw/Device.h"
#include "ovs/Log.h"
#include "trace/Tracer.h"

namespace asset {
namespace {

constexpr char const* logChannel = "AssetManager";

bool isGiven(void const* argument, char const* what) {
    if (!argument) {
        OVS_LOG_ERROR(logChannel) << "asset " << what << " is null";
    }
    return argument != nullptr;
}

} // namespace

AssetManager::AssetManager() {
    for (auto& scene : _scenes) {
        scene = std::make_unique<detail::Scene>();
    }
}

AssetManager::~AssetManager() {
    // An asset that is unloaded calls back into the scenes.
    _loaded.clear();
}

bool AssetManager::load(char const* name) {
    tq::trace::NamedScope const profile("asset::AssetManager::load");
    if (!isGiven(name, "name")) {
        return false;
    }
    // Has to be asked before loadFile, after which the asset would be found in any case. The
    // effect links are created only on a first load, so that a repeated one does not create them
    // again.
    bool const wasLoaded = datamng::ExtPtr<AssetRoot>(name).getChecked() != nullptr;
    datamng::ExtPtr<AssetRoot> const asset = datamng::loadFile<AssetRoot>(name);
    if (asset.isNull()) {
        OVS_LOG_ERROR(logChannel) << "failed to load mesh from file " << name;
        return false;
    }
    if (!wasLoaded) {
        asset->data->createVfxLinks();
    }
    // Each successful load adds an entry, even for the same name, and unload takes out one entry
    // at a time.
    _loaded.push_back(asset);
    return true;
}

bool AssetManager::unload(char const* name) {
    if (!isGiven(name, "name")) {
        return false;
    }
    auto const found = _find(name);
    if (found == _loaded.end()) {
        OVS_LOG_ERROR(logChannel) << "asset " << name << " isn't found.";
        return false;
    }
    // This copy holds the asset while its entry is erased; without it, the removal below could
    // read an asset already freed.
    datamng::ExtPtr<AssetRoot> const asset = *found;
    _loaded.erase(found);
    removeFromAllScenes(*asset.get());
    return true;
}

AssetRef* AssetManager::getAsset(char const* name) {
    // A null name is logged, but an unknown one gives null silently. Each successful call makes a
    // new AssetRef.
    auto const found = isGiven(name, "name") ? _find(name) : _loaded.end();
    return found != _loaded.end() ? new AssetRef(*found) : nullptr;
}

bool AssetManager::addToScene(AssetRef* ref, int sceneId, bool withLights) {
    detail::Scene* const scene = _sceneFor(ref, sceneId);
    if (!scene) {
        return false;
    }
    AssetRoot const& root = *ref->getAssetData();
    // Tested before the room, so an asset that is already in a full scene is reported as a
    // duplicate.
    if (scene->contains(root)) {
        OVS_LOG_ERROR(logChannel) << "trying to add same asset second time";
        return false;
    }
    if (scene->isFull()) {
        OVS_LOG_ERROR(logChannel) << "scene " << sceneId << " is full";
        return false;
    }
    scene->add(root, withLights);
    return true;
}

void AssetManager::removeFromScene(AssetRef* ref, int sceneId) {
    detail::Scene* const scene = _sceneFor(ref, sceneId);
    if (scene && !scene->remove(*ref->getAssetData())) {
        OVS_LOG_ERROR(logChannel) << "trying to remove not-added asset";
    }
}

void AssetManager::removeFromAllScenes(AssetRoot const& root) {
    for (auto const& scene : _scenes) {
        // The result is ignored because the asset need not be in each scene; removeFromScene
        // treats the same result as an error.
        scene->remove(root);
    }
}

void AssetManager::update(float dt) {
    // Limits a long frame to maxTimeStep; shorter steps pass unchanged. The poses come before the
    // world matrices, which are computed from this frame's state.
    _animate(dt < maxTimeStep ? dt : maxTimeStep);
    for (auto const& scene : _scenes) {
        scene->updateWorldMatrices();
    }
}

// The camera and the device are dereferenced without a test, so both must exist.
void AssetManager::render(cam::Camera const* camera) {
    gfx::rhw::Device& device = *gfx::rhw::Device::instance();
    for (auto const& scene : _scenes) {
        scene->render(device, *camera);
    }
    // Binds the back buffer and default depth again, whatever targets the scenes have left set.
    device.setRenderTarget(device.getBackBufferTarget(), device.getDefaultDepthTarget());
}

void AssetManager::_animate(float dt) {
    // A mesh that both scenes show moves on once. The list also lets listeners change the scenes.
    cstl::VectorFixArray<mesh::Mesh*, SCENE_ID_LAST * detail::PtrArray::capacity> meshes;
    for (auto const& scene : _scenes) {
        for (mesh::Mesh* const member : scene->meshes()) {
            // With scenes showing {A, B} and {B, C}, the list becomes A, B, C, so B gets the time
            // step once.
            if (std::ranges::count(meshes, member) == 0) {
                meshes.push_back(member);
            }
        }
    }
    // All networks advance before the first updatePose, whose listeners may free meshes, so no
    // pointer in this loop can have gone stale that way.
    for (mesh::Mesh const* mesh : meshes) {
        if (mesh->network) {
            mesh->network->advance(dt);
        }
    }
    for (mesh::Mesh* const mesh : meshes) {
        // Whatever has been freed has left the scenes.
        auto const showsIt = [mesh](auto const& scene) {
            return std::ranges::count(scene->meshes(), mesh) != 0;
        };
        // Until a scene is found to hold it, the pointer is only compared and never dereferenced.
        // A mesh that an earlier listener took out is skipped for this frame.
        if (std::ranges::any_of(_scenes, showsIt)) {
            mesh->updatePose(_events, _scratch);
        }
    }
}

AssetManager::LoadedAssets::iterator AssetManager::_find(char const* name) {
    // Gives the first entry whose file name is exactly equal, or the end of the list. Wrapping the
    // name in a view compares the text and not the pointer.
    return std::ranges::find(_loaded, std::string_view(name), &datamng::ExtPointerData::getFileName);
}

detail::Scene* AssetManager::_sceneFor(AssetRef const* ref, int sceneId) const {
    // A null reference is logged, but one without asset data gives null silently.
    if (!isGiven(ref, "reference") || !ref->getAssetData()) {
        return nullptr;
    }
    // Valid ids run from 0 to SCENE_ID_LAST - 1, and the test keeps the index below within the
    // scenes.
    if (sceneId < 0 || sceneId >= SCENE_ID_LAST) {
        OVS_LOG_ERROR(logChannel) << "incorrect scene id " << sceneId;
        return nullptr;
    }
    return _scenes[sceneId].get();
}

} // namespace asset
