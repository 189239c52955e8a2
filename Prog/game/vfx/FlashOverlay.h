#pragma once

#include "cstl/WeakHandle.h"

namespace gfx {
class SceneNode;
}

namespace swf {
class FlashInstance;
}

namespace vfx {

/// Keeps a movie centred where the game camera shows a node. It owns neither, and does nothing while either
/// is missing or has been destroyed. UI thread only.
class FlashOverlay {
public:
    FlashOverlay(swf::FlashInstance* flash, gfx::SceneNode* node);
    FlashOverlay(FlashOverlay const&) = delete;
    FlashOverlay& operator=(FlashOverlay const&) = delete;
    ~FlashOverlay();

    void update(float dt);

private:
    cstl::WeakPtr<swf::FlashInstance> _flash;
    cstl::WeakPtr<gfx::SceneNode> _node;
};

} // namespace vfx
