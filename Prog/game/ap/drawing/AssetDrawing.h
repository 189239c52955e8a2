#pragma once

#include "game/ap/drawing/SceneDrawing.h"

namespace asset {
class AssetRef;
}

namespace ap::drawing {

/// An asset of the main scene, which comes with its first place and goes without an animation. It is no
/// clone: drawings of one asset share it.
class AssetDrawing final : public SceneDrawing {
public:
    /// Null when the asset doesn't load.
    static ComponentPtr<AssetDrawing> create(char const* name, Placement const& placement);

    AssetDrawing(std::unique_ptr<asset::AssetRef> asset, Placement const& placement);
    ~AssetDrawing() override;

    void appear() override {}
    void disappear() override;
    void render() override;
    void leaveScene() override;
    float getSize() const override { return 1; }

private:
    std::unique_ptr<asset::AssetRef> _asset;
    bool _inScene = false;
};

} // namespace ap::drawing
