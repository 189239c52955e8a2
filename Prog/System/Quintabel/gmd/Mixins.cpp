/*
 * Packs float channels into a colour, alpha highest and blue lowest: 1, 0.5, 0, 0 gives
 * 0xFF7F0000.
 */
#include "gmd/Mixins.h"

#include "cstl/Saturate.h"

namespace gmd {

gfx::Argb detail::packColor(float alpha, float red, float green, float blue) {
    auto const bits = [](float channel) {
        return static_cast<uint32_t>(cstl::saturate<int32_t>(channel * 255));
    };
    return bits(alpha) << 24 | bits(red) << 16 | bits(green) << 8 | bits(blue);
}

} // namespace gmd
