/*
 * Paints square frames and packs their trimmed pictures into one sheet of texels. Each frame is
 * painted, cut to its used rectangle, given a place and copied there, in that order, because each
 * step needs the result of the one before. Frames are filled in from the top in shelves and never
 * move afterwards. The frame records keep both the place and the trimmed margins, and
 * `description` prints them as text.
 */
#include "tools/builder/part/AtlasBuilder.h"

#include <algorithm>
#include <sstream>

namespace builder {
namespace {

using Frame = part::AnimDirectionalParticleFrame;

/// Empty texels between frames, so that filtering never mixes two of them.
constexpr int gap = 2;

std::vector<gfx::Argb> paintSquare(int side, AtlasBuilder::Painter const& paint) {
    // With a side of 4 the centres lie at -0.75, -0.25, 0.25 and 0.75, so the edges at -1 and 1
    // are never sampled.
    auto const centreOf = [side](int texel) { return static_cast<float>(2 * texel + 1) / side - 1; };
    std::vector<gfx::Argb> pixels;
    for (int row = 0; row < side; ++row) {
        for (int column = 0; column < side; ++column) {
            auto const [r, g, b, a] = paint(centreOf(column), centreOf(row));
            pixels.push_back(gfx::Color{r * a, g * a, b * a, a}.toArgb());
        }
    }
    return pixels;
}

Frame trimmed(std::vector<gfx::Argb> const& pixels, int side) {
    // `right` and `bottom` lie one past the last used texel. With a side of 4 and columns 1 and 2
    // in use, `left` is 1 and `right` is 3, which gives a width of 2 and a margin of 1 on either
    // side.
    int left = side, top = side, right = 0, bottom = 0;
    for (int i = 0; i < side * side; ++i) {
        if (pixels[i] != 0) {
            left = std::min(left, i % side);
            right = std::max(right, i % side + 1);
            top = std::min(top, i / side);
            // Rows come in ascending order, so the latest used one is also the lowest and needs no
            // `max`.
            bottom = i / side + 1;
        }
    }
    // Still at their starting values, which means that no texel was used.
    if (left >= right) {
        fail("a frame of the atlas is empty");
    }
    return {.x = 0,
            .y = 0,
            .width = float(right - left),
            .height = float(bottom - top),
            .trimTop = float(top),
            .trimBottom = float(side - bottom),
            .trimLeft = float(left),
            .trimRight = float(side - right)};
}

} // namespace

AtlasBuilder::AtlasBuilder(uint16_t width, uint16_t height)
    : _width(width), _height(height), _pixels(size_t{width} * height) {}

void AtlasBuilder::addFrame(std::string const& name, int side, Painter const& paint) {
    std::vector<gfx::Argb> const pixels = paintSquare(side, paint);
    Frame frame = trimmed(pixels, side);
    _place(frame);
    for (int row = 0; row < frame.height; ++row) {
        // The source skips the trimmed margins, while the target starts at the corner that
        // `_place` has set.
        std::copy_n(&pixels[(int(frame.trimTop) + row) * side + int(frame.trimLeft)], int(frame.width),
                    &_pixels[(int(frame.y) + row) * _width + int(frame.x)]);
    }

    auto const known = std::ranges::find(_pictures, name, &Picture::name);
    Picture& picture = known != _pictures.end() ? *known : _pictures.emplace_back(Picture{name, {}});
    picture.frames.push_back(frame);
}

Texels AtlasBuilder::texels() const {
    return Texels::fromArgb(_width, _height, _pixels);
}

std::string AtlasBuilder::description() const {
    std::ostringstream text;
    for (Picture const& picture : _pictures) {
        text << picture.name << ".png " << picture.frames.size() << '\n';
        for (Frame const& frame : picture.frames) {
            for (float const number : {frame.x, frame.y, frame.width, frame.height, frame.trimTop,
                                       frame.trimBottom, frame.trimLeft, frame.trimRight}) {
                text << ' ' << number;
            }
            text << '\n';
        }
    }
    return text.str();
}

void AtlasBuilder::_place(Frame& frame) {
    int const width = int(frame.width);
    int const height = int(frame.height);
    // The gap is counted only between frames. On a sheet 128 wide, frames of 60 go to 0 and 62,
    // and the third, which would end at 184, opens a new shelf.
    if (_shelfUsed + width > _width) {
        _shelfTop += _shelfHeight + gap;
        _shelfHeight = 0;
        _shelfUsed = 0;
    }
    if (width > _width || _shelfTop + height > _height) {
        fail("the atlas is full");
    }
    frame.x = float(_shelfUsed);
    frame.y = float(_shelfTop);
    _shelfUsed += width + gap;
    // The tallest frame so far decides where the next shelf begins.
    _shelfHeight = std::max(_shelfHeight, height);
}

} // namespace builder
