#pragma once

#include "gfx/Material.h"
#include "gfx/SceneNode.h"

namespace gfx {

namespace geo {
class Geometry;
}

/// One draw call of a mesh: triangles, their material, and the node that places them.
struct RenderItem {
    enum Flags : uint32_t {
        /// Belongs in the transparent pass of a scene, not in the common one.
        Transparent = 1,
        /// Shows in the picture.
        Drawn = 2
    };

    explicit RenderItem(datacompile::Input& in);
    /// Copies the material and the node, and shares the geometry.
    RenderItem(RenderItem const& source, datainstance::PointerTranslator& translator);

    void destroyMembers(datainstance::PointerTranslator& translator);

    void draw(cam::Camera const& camera, uint32_t pass) const;

    /// The squared distance of its middle from the camera, plus the node's sort bias.
    float sortDistance(cam::Camera const& camera) const;

    /// Image hook.
    bool _Validator() const { return material && geometry && node; }

    Material* material;
    geo::Geometry* geometry;
    SceneNode* node;
    uint32_t flags;
};

IMAGE_LAYOUT(RenderItem, 16, (material, 0), (geometry, 4), (node, 8), (flags, 12));

} // namespace gfx
