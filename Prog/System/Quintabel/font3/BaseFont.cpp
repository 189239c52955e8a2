#include "font3/BaseFont.h"

#include "font3/FontLock.h"

#include <algorithm>
#include <cmath>

namespace font3 {
namespace {

/// Infinity for a side that has no say.
float sideRatio(uint32_t viewportSide, uint32_t nativeSide) {
    bool const isSet = viewportSide != 0 && nativeSide != 0 && nativeSide != UINT32_MAX;
    return isSet ? static_cast<float>(viewportSide) / static_cast<float>(nativeSide) : INFINITY;
}

} // namespace

void BaseFont::setUserScale(float scale) {
    FontLock const lock;
    _userScale = scale;
}

void BaseFont::updateScreenScale(gfx::rhw::Viewport const& viewport) {
    FontLock const lock;
    NativeResolution const& native = getNativeResolution();
    float const scale =
        std::min(sideRatio(viewport.width, native.width), sideRatio(viewport.height, native.height));
    if (std::isfinite(scale)) {
        _screenScale = scale;
    }
}

} // namespace font3
