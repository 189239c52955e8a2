#pragma once

#include "gfx/Color.h"

namespace gfx::tex {
class Texture;
}

namespace gfx::tex::ios {

/// Changes to the GL side of a texture. They last until the next stay in the background.
struct Texture {
    /// Uploads a rectangle of ARGB texels, which it leaves with red and blue exchanged. False when the
    /// texture has no GL side now; and, with an error logged, when it isn't RGBA or the rectangle reaches
    /// outside it.
    static bool updateRegion(tex::Texture* texture, uint32_t x, uint32_t y, uint32_t width, uint32_t height,
                             Argb* texels);
};

} // namespace gfx::tex::ios
