/*
 * Draws a render group in one go: items that pass the flag filter and the frustum test are
 * gathered in `_visible`, which then sorts, draws and empties itself. The list is a member, so one
 * renderer can't serve two threads at once.
 */
#include "gfx/async/Renderer.h"

#include "cam/Camera.h"
#include "gfx/RenderItem.h"
#include "gfx/geo/Geometry.h"
#include "math/Frustum.h"

namespace gfx::async {
namespace {

RenderItemList::Order orderOf(RenderGroup const& group) {
    // Far to near wins when both sort flags are set.
    if (group.flags & RenderGroup::SortFarToNear) {
        return RenderItemList::Order::FarToNear;
    }
    return group.flags & RenderGroup::SortNearToFar ? RenderItemList::Order::NearToFar
                                                    : RenderItemList::Order::AsAdded;
}

} // namespace

void Renderer::draw(std::span<RenderItem const* const> items, RenderGroup const& group) {
    math::Frustum frustum;
    frustum.set((group.cullingCamera ? group.cullingCamera : group.camera)->getViewProjection());
    auto const isInView = [&](RenderItem const& item) {
        return !(group.flags & RenderGroup::CullToFrustum) ||
               frustum.testTransformedBox(item.geometry->bounds, item.node->getWorldMatrix());
    };

    for (RenderItem const* item : items) {
        // Mask 6 with value 2 takes flags 3, since 3 & 6 is 2, but not flags 6. The default of 0
        // and 0 takes every item. The cheap flag test runs first and spares the rest the box test.
        if ((item->flags & group.filter.mask) == group.filter.value && isInView(*item)) {
            _visible.add(*item);
        }
    }
    _visible.drawAndClear(*group.camera, group.pass, orderOf(group));
}

} // namespace gfx::async
