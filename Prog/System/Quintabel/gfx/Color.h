#pragma once

#include "cstl/Saturate.h"

#include <cstdint>

namespace gfx {

/// A packed colour, 0xAARRGGBB.
using Argb = uint32_t;

inline constexpr Argb opaqueWhite = 0xFFFFFFFF;
inline constexpr Argb opaqueBlack = 0xFF000000;

/// Turns an ARGB word into the one whose bytes in memory are R, G, B, A, and back.
constexpr uint32_t swapRedAndBlue(uint32_t word) {
    return (word & 0xFF00FF00) | (word >> 16 & 0xFF) | (word & 0xFF) << 16;
}

/// A colour whose channels run from 0 to 1.
struct Color {
    static constexpr Color fromArgb(Argb argb) {
        auto const channel = [argb](int shift) { return static_cast<float>(argb >> shift & 0xFF) / 255; };
        return {channel(16), channel(8), channel(0), channel(24)};
    }

    /// Rounds each channel to the nearest byte; one outside its range is clamped.
    constexpr Argb toArgb() const {
        auto const byte = [](float channel) -> Argb { return cstl::saturate<uint8_t>(channel * 255 + 0.5f); };
        return byte(a) << 24 | byte(r) << 16 | byte(g) << 8 | byte(b);
    }

    bool operator==(Color const&) const = default;

    float r, g, b, a;
};

} // namespace gfx
