#pragma once

#include "asset/AssetData.h"
#include "asset/detail/RenderQueue.h"
#include "light/LightContext.h"

namespace gfx::rhw {
class Device;
}

namespace asset::detail {

/// The assets that are lit and drawn together. It doesn't own them, and only its construction allocates.
class Scene {
public:
    bool contains(AssetRoot const& asset) const;
    bool isFull() const { return _assets.size() == PtrArray::capacity; }

    /// The asset must not be a member, nor the scene full.
    void add(AssetRoot const& asset, bool withLights);
    /// False, without looking into it, for an asset that is no member.
    bool remove(AssetRoot const& asset);

    std::span<mesh::Mesh* const> meshes() const { return _meshes.members(); }
    void updateWorldMatrices() const { _meshes.updateWorldMatrices(); }
    /// Starts with a cleared depth buffer.
    void render(gfx::rhw::Device& device, cam::Camera const& camera);

private:
    cstl::VectorFixArray<AssetRoot const*, PtrArray::capacity> _assets;
    PtrArray _meshes;
    light::LightContext _lights;
    RenderQueue _queue;
};

} // namespace asset::detail
