#pragma once

#include "anim/FiredEvents.h"
#include "asset/AssetRef.h"
#include "cstl/Singleton.h"

#include <array>
#include <vector>

namespace asset {

namespace detail {
class Scene;
}

/// The characters are drawn over the main scene, with a fresh depth buffer.
enum SceneId : int { SCENE_ID_SCENE, SCENE_ID_CHAR, SCENE_ID_LAST };

/// Keeps assets loaded by name, and animates and draws those that are in its two scenes. A start-up step owns
/// the instance. UI thread.
///
/// A null name or reference, or a scene that doesn't exist, logs an error and changes nothing.
class AssetManager : public cstl::Singleton<AssetManager> {
public:
    /// The longest step that animations take at once, in seconds.
    static constexpr float maxTimeStep = 1;

    AssetManager();
    ~AssetManager();

    /// Blocks until the file is loaded. Each success needs an `unload` of its own.
    bool load(char const* name);
    /// Takes the asset out of both scenes. Its file stays loaded while there are references to it.
    bool unload(char const* name);

    /// A new reference that the caller owns; null unless an asset was loaded under exactly this name.
    AssetRef* getAsset(char const* name);
    /// Ignores null.
    void deleteAssetRef(AssetRef* ref) { delete ref; }

    /// Resets the asset's animation. False when it is a member already, or the scene has its 32.
    bool addToScene(AssetRef* ref, int sceneId, bool withLights);
    void removeFromScene(AssetRef* ref, int sceneId);
    /// Says nothing about a scene that doesn't hold the asset.
    void removeFromAllScenes(AssetRoot const& root);

    /// Animation listeners run inside; they may add, remove and free assets. Neither allocates.
    void update(float dt);
    void render(cam::Camera const* camera);

private:
    static constexpr size_t scratchBytes = 128 * 1024;
    static constexpr uint32_t maxEventsPerPose = 64;

    using LoadedAssets = std::vector<datamng::ExtPtr<AssetRoot>>;

    LoadedAssets::iterator _find(char const* name);
    void _animate(float dt);
    /// Null unless the reference and the id are both good.
    detail::Scene* _sceneFor(AssetRef const* ref, int sceneId) const;

    std::array<std::unique_ptr<detail::Scene>, SCENE_ID_LAST> _scenes;
    /// One for each `load`.
    LoadedAssets _loaded;
    anim::FiredEvents _events{maxEventsPerPose};
    /// Where poses are evaluated.
    alignas(16) std::byte _scratch[scratchBytes];
};

} // namespace asset
