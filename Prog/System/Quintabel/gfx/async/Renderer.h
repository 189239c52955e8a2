#pragma once

#include "gfx/RenderItemList.h"

#include <span>

namespace gfx::async {

/// Selects the items whose flags, masked, equal `value`.
struct ItemFilter {
    uint32_t mask = 0;
    uint32_t value = 0;
};

/// One pass over the items of a scene.
struct RenderGroup {
    enum Flags : uint32_t { CullToFrustum = 1, SortNearToFar = 8, SortFarToNear = 16 };

    cam::Camera const* camera;
    uint32_t pass = 0;
    uint32_t flags = 0;
    ItemFilter filter = {};
    /// Null for `camera`.
    cam::Camera const* cullingCamera = nullptr;
};

/// Filters, culls, sorts and draws render groups. A group is drawn when it is handed over, on the calling
/// thread, so the caller may change targets between groups.
class Renderer {
public:
    /// Draws at most `itemCapacity` items of a group.
    explicit Renderer(uint32_t itemCapacity) : _visible(itemCapacity) {}

    void draw(std::span<RenderItem const* const> items, RenderGroup const& group);

private:
    RenderItemList _visible;
};

} // namespace gfx::async
