/*
 * Gathers pointers to the render items of a scene and draws them in two passes that differ in
 * filter and sorting. The items must stay in place from `collect` until `end`, because only their
 * addresses are queued.
 */
#include "asset/detail/RenderQueue.h"

#include "mesh/Mesh.h"

namespace asset::detail {
namespace {

using gfx::RenderItem;
using gfx::async::RenderGroup;

// Both passes compare these two bits. An item with only `Drawn` belongs to the opaque pass, one
// with both bits to the transparent pass, and one without `Drawn` to neither.
constexpr uint32_t passBits = RenderItem::Drawn | RenderItem::Transparent;

} // namespace

void RenderQueue::collect(PtrArray const& scene) {
    for (mesh::Mesh const* member : scene.members()) {
        for (mesh::SubMesh const& subMesh : member->subMeshes) {
            if (!member->isActive() || !subMesh.isVisible()) {
                continue;
            }
            for (RenderItem const& item : subMesh.renderItems()) {
                _items.push_back(&item);
            }
        }
    }
}

void RenderQueue::drawOpaque(cam::Camera const& camera) {
    draw({.camera = &camera,
          .pass = gfx::PassCommon,
          .flags = RenderGroup::CullToFrustum | RenderGroup::SortNearToFar,
          .filter = {passBits, RenderItem::Drawn}});
}

void RenderQueue::drawTransparent(cam::Camera const& camera) {
    draw({.camera = &camera,
          .pass = gfx::PassTransparent,
          .flags = RenderGroup::CullToFrustum | RenderGroup::SortFarToNear,
          .filter = {passBits, passBits}});
}

} // namespace asset::detail
