#pragma once

#include <cstdint>

namespace Tizen::Graphics {

/// Not premultiplied; an alpha of 255 is opaque.
struct Color {
    std::uint8_t red = 0;
    std::uint8_t green = 0;
    std::uint8_t blue = 0;
    std::uint8_t alpha = 255;

    bool operator==(Color const&) const = default;
};

namespace Colors {
inline constexpr Color Transparent{0, 0, 0, 0};
inline constexpr Color Black{0, 0, 0};
inline constexpr Color White{255, 255, 255};
inline constexpr Color Red{255, 0, 0};
inline constexpr Color Green{0, 255, 0};
} // namespace Colors

} // namespace Tizen::Graphics
