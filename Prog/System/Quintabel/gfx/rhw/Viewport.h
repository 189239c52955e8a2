#pragma once

#include <cstdint>

namespace gfx::rhw {

/// The part of a target that is drawn on, in pixels from its top left corner.
struct Viewport {
    bool operator==(Viewport const&) const = default;

    uint32_t x = 0;
    uint32_t y = 0;
    uint32_t width = 0;
    uint32_t height = 0;
    float minDepth = 0;
    float maxDepth = 1;
};

} // namespace gfx::rhw
