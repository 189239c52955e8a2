/*
 * Defines points, sizes and rectangles as plain values that start at zero.
 */
#pragma once

namespace Tizen::Graphics {

// The origin is at the top left, and y grows downwards.

struct Point {
    int x = 0;
    int y = 0;

    bool operator==(Point const&) const = default;
    Point operator+(Point other) const { return {x + other.x, y + other.y}; }
    Point operator-(Point other) const { return {x - other.x, y - other.y}; }
};

struct Dimension {
    int width = 0;
    int height = 0;

    bool operator==(Dimension const&) const = default;
};

struct Rectangle {
    int x = 0;
    int y = 0;
    int width = 0;
    int height = 0;

    bool operator==(Rectangle const&) const = default;

    Point GetTopLeft() const { return {x, y}; }
    // Halves are cut to whole numbers: x = 10 with a width of 5 gives 12.
    Point GetCenter() const { return {x + width / 2, y + height / 2}; }
    Dimension GetSize() const { return {width, height}; }
    // The right and bottom edges lie outside, so adjoining rectangles don't share a point: x = 10
    // with a width of 5 takes in 10 to 14. An empty rectangle contains nothing. `0LL` makes the
    // sums 64 bits wide, so that far-off coordinates can't overflow.
    bool Contains(Point point) const {
        return point.x >= x && point.y >= y && 0LL + point.x - x < width && 0LL + point.y - y < height;
    }
    /// Grown on every side; negative amounts shrink it.
    Rectangle Inflated(int dx, int dy) const { return {x - dx, y - dy, width + 2 * dx, height + 2 * dy}; }
};

struct FloatRectangle {
    float x = 0;
    float y = 0;
    float width = 0;
    float height = 0;
};

} // namespace Tizen::Graphics
