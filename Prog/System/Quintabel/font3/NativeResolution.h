#pragma once

#include "cstl/ImageLayout.h"

#include <cstdint>

namespace font3 {

/// The screen size that a font was designed for. A side of 0 or all ones is not set.
struct NativeResolution {
    uint32_t width;
    uint32_t height;
};
IMAGE_LAYOUT(NativeResolution, 8, (height, 4));

} // namespace font3
