#pragma once

#include "cstl/ArrayPooled.h"

namespace cam {
class Camera;
}

namespace gfx {

struct RenderItem;

/// A bounded list of items to draw, which it doesn't own. Only its construction allocates.
class RenderItemList {
public:
    enum class Order { AsAdded, NearToFar, FarToNear };

    explicit RenderItemList(uint32_t capacity) { _entries.setCapacity(capacity); }

    /// A full list drops the item.
    void add(RenderItem const& item) { _entries.push_back({&item, 0, _entries.size()}); }
    void clear() { _entries.clear(); }

    /// Draws the items and empties the list. Those at the same distance keep their order.
    void drawAndClear(cam::Camera const& camera, uint32_t pass, Order order);

private:
    struct Entry {
        RenderItem const* item;
        float sortKey;
        uint32_t sequence;
    };

    cstl::ArrayPooled<Entry> _entries;
};

} // namespace gfx
