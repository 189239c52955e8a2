#pragma once

#include "cstl/ImageLayout.h"

#include <cstdint>

namespace font3 {

/// Where a glyph lies in its font's texture, and its size in font pixels.
struct BaseGlyph {
    /// How far the glyph reaches below the baseline.
    int32_t depth() const { return static_cast<int32_t>(height - static_cast<uint32_t>(top)); }

    float u0, v0, u1, v1;
    /// Also the advance.
    uint32_t width;
    uint32_t height;
    /// From the top edge down to the baseline.
    int32_t top;
};
IMAGE_LAYOUT(BaseGlyph, 28, (width, 16), (height, 20), (top, 24));

} // namespace font3
