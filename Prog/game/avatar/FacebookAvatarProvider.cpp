/*
 * Makes a new gradient on every call, which goes back through `releaseImage`.
 */
#include "game/avatar/FacebookAvatarProvider.h"

namespace avatar {

gfx::Argb* FacebookAvatarProvider::getImage(char const*) {
    constexpr uint32_t gradientStep = 5;
    auto* const pixels = new gfx::Argb[side * side];
    for (uint32_t row = 0; row < side; ++row) {
        for (uint32_t column = 0; column < side; ++column) {
            // The highest value is 5 * 49 = 245, so no channel spills over.
            pixels[row * side + column] =
                gfx::opaqueBlack | gradientStep * column << 16 | gradientStep * row << 8;
        }
    }
    return pixels;
}

} // namespace avatar
