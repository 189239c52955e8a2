#pragma once

#include <gmock/gmock.h>

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace support {

struct Rgb {
    int red = 0;
    int green = 0;
    int blue = 0;

    bool operator==(Rgb const&) const = default;
    /// The largest difference of any component.
    int distanceTo(Rgb other) const;
};

std::ostream& operator<<(std::ostream& stream, Rgb color);

/// Enough for rounding and dithering, and too little for another colour.
inline constexpr int colorTolerance = 6;

/// `EXPECT_THAT(picture.at(10, 20), support::isNear({255, 0, 0}))`
testing::Matcher<Rgb> isNear(Rgb expected, int tolerance = colorTolerance);

/// A screenshot, counted from its top left corner.
class Picture {
public:
    struct Area {
        int x = 0;
        int y = 0;
        int width = 0;
        int height = 0;
    };

    struct Position {
        double x = 0;
        double y = 0;
    };

    /// Fails the test, and gives an empty picture, when the PNG file cannot be read.
    static Picture load(std::string const& path);
    /// `pixels` holds 0x..RRGGBB words, row after row from the top.
    Picture(int width, int height, std::vector<std::uint32_t> pixels);

    int width() const { return _width; }
    int height() const { return _height; }
    Area area() const { return {0, 0, _width, _height}; }

    /// Outside the picture, a value that is near no colour.
    Rgb at(int x, int y) const;
    /// How many pixels of `area` are near `color`.
    int count(Rgb color, Area area, int tolerance = colorTolerance) const;
    /// The mean position of those pixels; nothing when there are none.
    std::optional<Position> centerOf(Rgb color, Area area, int tolerance = colorTolerance) const;
    /// How many pixels of `area` are not near the other picture's.
    int countDifferences(Picture const& other, Area area, int tolerance = colorTolerance) const;

private:
    int _width;
    int _height;
    std::vector<std::uint32_t> _pixels;
};

} // namespace support
