#pragma once

#include "cstl/ImageLayout.h"

#include <cstdint>

namespace swf {

/// In movie pixels.
struct Rect {
    float width() const { return xmax - xmin; }
    float height() const { return ymax - ymin; }

    float xmin, xmax, ymin, ymax;
};
IMAGE_LAYOUT(Rect, 16, (xmax, 4), (ymin, 8), (ymax, 12));

/// In fractions of the viewport, from its top left corner.
struct ScreenRect {
    float width() const { return x1 - x0; }
    float height() const { return y1 - y0; }

    float x0, y0, x1, y1;
};

struct Matrix {
    float mapX(float x, float y) const { return a * x + b * y + tx; }
    float mapY(float x, float y) const { return c * x + d * y + ty; }

    /// First `inner`, then this.
    Matrix operator*(Matrix const& inner) const {
        return {a * inner.a + b * inner.c, a * inner.b + b * inner.d, c * inner.a + d * inner.c,
                c * inner.b + d * inner.d, mapX(inner.tx, inner.ty),  mapY(inner.tx, inner.ty)};
    }

    float a, b, c, d, tx, ty;
};
IMAGE_LAYOUT(Matrix, 24, (b, 4), (c, 8), (d, 12), (tx, 16), (ty, 20));

/// Each channel, in the order red, green, blue, alpha, is multiplied and then added to.
struct ColorTransform {
    static constexpr int16_t multiplierOne = 256;
    static constexpr int16_t addendOne = 255;

    bool operator==(ColorTransform const&) const = default;

    int16_t multipliers[4];
    int16_t addends[4];
};
IMAGE_LAYOUT(ColorTransform, 16, (addends, 8));

inline constexpr ColorTransform unchangedColors = {{256, 256, 256, 256}, {}};

} // namespace swf
