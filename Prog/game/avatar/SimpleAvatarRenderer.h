#pragma once

#include "cstl/Singleton.h"
#include "game/avatar/FixedSizeImageCache.h"

namespace avatar {

/// Collects rectangles of the screen that show profile pictures, and draws them until it is cleared. The game
/// doesn't create it. Main thread only.
class SimpleAvatarRenderer : public cstl::Singleton<SimpleAvatarRenderer> {
public:
    /// The pool holds the cache's cells, about 64 KB, and the rectangles.
    explicit SimpleAvatarRenderer(uint32_t poolSize);

    /// Shows the picture in the largest square at the top left corner of `rect`, as far as that lies inside
    /// `clip`. Both are in fractions of the present viewport.
    void pushFacebookAvatar(char const* name, Rect const& rect, Rect const& clip);
    void clear() { _instances.clear(); }

    /// Through the HUD renderer.
    void render() const;

private:
    struct InstanceData {
        Rect pixels;
        Rect textureRect;
    };

    mem::PoolPtr const _pool;
    FixedSizeImageCache _cache;
    cstl::ArrayPooled<InstanceData> _instances;
};

} // namespace avatar
