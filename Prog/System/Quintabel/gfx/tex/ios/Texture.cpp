/*
 * Overwrites a rectangle of a texture that is already in GL, after exchanging red and blue in the
 * caller's own buffer. A refused rectangle leaves the buffer as it was, but a texture without GL
 * side is noticed only after the exchange.
 */
#include "gfx/tex/ios/Texture.h"

#include "gfx/LogChannel.h"
#include "gfx/tex/Texture.h"
#include "ovs/Log.h"

#include <GLES2/gl2.h>

#include <algorithm>

namespace gfx::tex::ios {

bool Texture::updateRegion(tex::Texture* texture, uint32_t x, uint32_t y, uint32_t width, uint32_t height,
                           Argb* texels) {
    if (!texture) {
        return false;
    }
    // The sums are 64-bit so they can't wrap: x = 4294967295 with width 2 would give 1 in 32 bits.
    if (texture->getFormat() != PixelFormat::Rgba8 || uint64_t{x} + width > texture->getWidth() ||
        uint64_t{y} + height > texture->getHeight()) {
        OVS_LOG_ERROR(logChannel) << "cannot update " << width << 'x' << height << " texels at " << x << ", "
                                  << y << " of texture " << texture->getName();
        return false;
    }
    std::transform(texels, texels + width * height, texels, swapRedAndBlue);

    // Held from the check of the name to the upload, so that `unload` can't delete the texture in
    // between.
    gfx::ios::oes20::Lock const lock;
    if (texture->getGlName() == 0) {
        return false;
    }
    glBindTexture(GL_TEXTURE_2D, texture->getGlName());
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, texels);
    return true;
}

} // namespace gfx::tex::ios
