#pragma once

#include "asset/detail/PtrArray.h"
#include "gfx/async/Renderer.h"

namespace asset::detail {

/// The render items of one scene for one frame: `collect` them, draw the passes, and `end`. Only its
/// construction allocates.
class RenderQueue {
public:
    static constexpr uint32_t capacity = 4096;

    RenderQueue() { _items.setCapacity(capacity); }

    /// Adds the items of the visible submeshes of the active members, as far as they fit.
    void collect(PtrArray const& scene);

    void draw(gfx::async::RenderGroup const& group) { _renderer.draw(_items, group); }
    /// The two passes of a scene: what is opaque from near to far, and what is transparent from far to near.
    void drawOpaque(cam::Camera const& camera);
    void drawTransparent(cam::Camera const& camera);

    void end() { _items.clear(); }

private:
    cstl::ArrayPooled<gfx::RenderItem const*> _items;
    gfx::async::Renderer _renderer{capacity};
};

} // namespace asset::detail
