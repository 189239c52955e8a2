#pragma once

#include "gfx/RenderItemList.h"
#include "gfx/RenderState.h"

#include <vector>

namespace gfx {

/// Collects the items of one picture: an opaque list, and groups of transparent items.
class RenderQueue {
public:
    /// Each list has room for `capacity` items.
    RenderQueue(uint32_t groupCount, uint32_t capacity);

    /// An item goes into `group` when its material is transparent or `force` is set. It is dropped when its
    /// list is full or doesn't exist.
    void add(RenderItem const& item, uint32_t group = 0, bool force = false);

    /// Draws the opaque items as they came, then each group from far to near, and empties the queue.
    void render(cam::Camera const* camera, uint32_t pass = PassCommon);
    void clear();

private:
    RenderItemList _opaque;
    std::vector<RenderItemList> _groups;
};

} // namespace gfx
