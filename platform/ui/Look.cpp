/*
 * Converts screen pixels to layout units by dividing by the layout scale, and derives the
 * controls' default sizes from the shorter side of the result.
 */
#include "platform/ui/Look.h"

#include "platform/host/Environment.h"

#include <algorithm>
#include <cmath>

namespace platform::look {

Rectangle screenBounds() {
    Dimension const screen = environment::screenSize();
    double const scale = environment::layoutScale();
    // Rounding up leaves no row of pixels uncovered; the margin keeps an exact quotient as it is.
    constexpr double margin = 1e-6;
    return {0, 0, static_cast<int>(std::ceil(screen.width / scale - margin)),
            static_cast<int>(std::ceil(screen.height / scale - margin))};
}

// Rounds down, not towards zero: at a scale of 2, pixel -1 becomes -1 and stays outside the screen
// instead of landing on 0.
Point toLayout(Point screenPixel) {
    double const scale = environment::layoutScale();
    return {static_cast<int>(std::floor(screenPixel.x / scale)),
            static_cast<int>(std::floor(screenPixel.y / scale))};
}

// With a shorter side of 1080, 18 becomes 18 * 1080 / 720 = 27. The lower limit of 1 keeps thin
// lines from vanishing on small screens.
int scaled(int length) {
    constexpr int referenceSide = 720;
    Rectangle const screen = screenBounds();
    return std::max(1, length * std::min(screen.width, screen.height) / referenceSide);
}

Dimension corner() {
    return {scaled(18), scaled(18)};
}

TextStyle textStyle(HorizontalAlignment alignment) {
    return {.size = scaled(32), .color = text, .horizontal = alignment};
}

// Takes a quarter off the colour and leaves its opacity alone. The product is an int, so 255 * 3
// does not overflow, and 255 becomes 191.
Color pressed(Color color) {
    auto const darker = [](std::uint8_t component) { return static_cast<std::uint8_t>(component * 3 / 4); };
    return {darker(color.red), darker(color.green), darker(color.blue), color.alpha};
}

} // namespace platform::look
