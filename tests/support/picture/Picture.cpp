/*
 * Reads pixels from packed words and compares colours by their largest component difference.
 * Counting, centring and comparing all visit an area through one loop and fetch colours through
 * `at`, so an area may reach beyond the picture.
 */
#include "tests/support/picture/Picture.h"

#include <cairo.h>

namespace support {
namespace {

// The far edges are excluded: x = 10 with width 3 visits 10, 11 and 12. A width or height of zero
// visits nothing.
template <typename Visit>
void forEachPixel(Picture::Area area, Visit visit) {
    for (int y = area.y; y < area.y + area.height; ++y) {
        for (int x = area.x; x < area.x + area.width; ++x) {
            visit(x, y);
        }
    }
}

MATCHER_P2(IsNear, expected, tolerance,
           "is within " + std::to_string(tolerance) + " of " + testing::PrintToString(expected)) {
    return arg.distanceTo(expected) <= tolerance;
}

} // namespace

int Rgb::distanceTo(Rgb other) const {
    // For (250, 10, 0) and (255, 0, 0) the differences are 5, 10 and 0, so the distance is 10,
    // beyond the default tolerance of 6.
    return std::max({std::abs(red - other.red), std::abs(green - other.green), std::abs(blue - other.blue)});
}

std::ostream& operator<<(std::ostream& stream, Rgb color) {
    return stream << "(" << color.red << ", " << color.green << ", " << color.blue << ")";
}

testing::Matcher<Rgb> isNear(Rgb expected, int tolerance) {
    return IsNear(expected, tolerance);
}

Picture Picture::load(std::string const& path) {
    Picture picture(0, 0, {});
    cairo_surface_t* const image = cairo_image_surface_create_from_png(path.c_str());
    if (cairo_surface_status(image) == CAIRO_STATUS_SUCCESS) {
        int const width = cairo_image_surface_get_width(image);
        int const height = cairo_image_surface_get_height(image);
        auto const* const pixels =
            reinterpret_cast<std::uint32_t const*>(cairo_image_surface_get_data(image));
        picture = Picture(width, height, {pixels, pixels + width * height});
    } else {
        ADD_FAILURE() << "cannot read the picture " << path;
    }
    // The pixels were copied into the vector above; the surface's own data goes away here.
    cairo_surface_destroy(image);
    return picture;
}

Picture::Picture(int width, int height, std::vector<std::uint32_t> pixels)
    : _width(width), _height(height), _pixels(std::move(pixels)) {}

Rgb Picture::at(int x, int y) const {
    if (x < 0 || y < 0 || x >= _width || y >= _height) {
        // At least 1000 from any real component. Two such values are equal, though, so
        // countDifferences ignores a pixel that lies outside both pictures but counts one that
        // lies outside just one.
        return {-1000, -1000, -1000};
    }
    // The mask drops the top byte: 0xFF336699 becomes 0x336699, which splits into 0x33, 0x66 and
    // 0x99.
    int const pixel = static_cast<int>(_pixels[y * _width + x] & 0xFFFFFF);
    return {pixel >> 16, pixel >> 8 & 0xFF, pixel & 0xFF};
}

int Picture::count(Rgb color, Area area, int tolerance) const {
    int found = 0;
    forEachPixel(area, [&](int x, int y) { found += at(x, y).distanceTo(color) <= tolerance; });
    return found;
}

std::optional<Picture::Position> Picture::centerOf(Rgb color, Area area, int tolerance) const {
    Position sum;
    int found = 0;
    forEachPixel(area, [&](int x, int y) {
        if (at(x, y).distanceTo(color) <= tolerance) {
            sum = {sum.x + x, sum.y + y};
            ++found;
        }
    });
    // The sums are doubles, so a centre can fall between pixels: columns 10 to 19 give 14.5.
    return found ? std::optional(Position{sum.x / found, sum.y / found}) : std::nullopt;
}

int Picture::countDifferences(Picture const& other, Area area, int tolerance) const {
    int found = 0;
    forEachPixel(area, [&](int x, int y) { found += at(x, y).distanceTo(other.at(x, y)) > tolerance; });
    return found;
}

} // namespace support
