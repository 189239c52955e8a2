/*
 * Turns each pushed name into two rectangles, one in viewport pixels and one in the cache's
 * texture, and draws a quad for each pair on every render. Clipping happens at the push, by
 * cutting both rectangles alike. The pixels are those of the viewport at that time and don't
 * follow a later change of it.
 */
#include "game/avatar/SimpleAvatarRenderer.h"

#include "game/avatar/FacebookAvatarProvider.h"
#include "gfx/rhw/Device.h"
#include "mem/CreatePool.h"
#include "ovs/Log.h"
#include "rend/FastHUDRenderer.h"

namespace avatar {
namespace {

constexpr float frontDepth = -1;

mem::PoolPtr createPool(uint32_t size) {
    mem::PoolPtr pool;
    mem::createBufferPool(pool, "SimpleAvatarRenderer-pool", size, mem::defaultPool(), false);
    return pool;
}

/// The piece of `whole` that `fractions` names.
Rect partOf(Rect const& whole, Rect const& fractions) {
    // Of a whole from 100 to 300, the fractions 0.25 and 0.5 give 150 and 200.
    float const width = whole.right - whole.left;
    float const height = whole.bottom - whole.top;
    return {whole.left + width * fractions.left, whole.top + height * fractions.top,
            whole.left + width * fractions.right, whole.top + height * fractions.bottom};
}

Rect viewportRect() {
    gfx::rhw::Viewport const& viewport = gfx::rhw::Device::instance()->getViewport();
    return {static_cast<float>(viewport.x), static_cast<float>(viewport.y),
            static_cast<float>(viewport.x + viewport.width),
            static_cast<float>(viewport.y + viewport.height)};
}

} // namespace

// The pool is made first, since the cache and the array take it in their constructors.
SimpleAvatarRenderer::SimpleAvatarRenderer(uint32_t poolSize)
    : _pool(createPool(poolSize)),
      _cache(std::make_shared<FacebookAvatarProvider>(), _pool),
      _instances(_pool) {}

void SimpleAvatarRenderer::pushFacebookAvatar(char const* name, Rect const& rect, Rect const& clip) {
    Rect const picture = _cache.getRect(name);
    Rect const place = partOf(viewportRect(), rect);
    Rect const limit = partOf(viewportRect(), clip);
    // The shorter side in pixels: a place of 200 by 120 shows a square of 120.
    float const side = std::min(place.right - place.left, place.bottom - place.top);

    Rect const shown = {std::max(place.left, limit.left), std::max(place.top, limit.top),
                        std::min(place.left + side, limit.right), std::min(place.top + side, limit.bottom)};
    // A `rect` without width or height leaves here, so `side` is above zero in the divisions
    // below.
    if (!(shown.left < shown.right && shown.top < shown.bottom)) {
        return;
    }
    // With the place starting at 100, a side of 200 and a clip from 150, the left fraction is
    // 0.25: the picture loses its left quarter too and isn't squeezed.
    Rect const shownFractions = {(shown.left - place.left) / side, (shown.top - place.top) / side,
                                 (shown.right - place.left) / side, (shown.bottom - place.top) / side};
    if (!_instances.pushGrowing({shown, partOf(picture, shownFractions)})) {
        OVS_LOG_ERROR("SimpleAvatarRenderer") << "Failed to allocate InstanceData!";
    }
}

void SimpleAvatarRenderer::render() const {
    for (auto const& [pixels, texels] : _instances) {
        // In order around the rectangle, each corner on the screen with the same corner of the
        // picture.
        rend::FastHUDRenderer::Vertex const corners[] = {
            {pixels.left, pixels.top, texels.left, texels.top},
            {pixels.right, pixels.top, texels.right, texels.top},
            {pixels.right, pixels.bottom, texels.right, texels.bottom},
            {pixels.left, pixels.bottom, texels.left, texels.bottom}};
        rend::FastHUDRenderer::instance()->drawScreenTriangles(corners, std::size(corners), gfx::opaqueWhite,
                                                               _cache.getTexture(), frontDepth);
    }
}

} // namespace avatar
