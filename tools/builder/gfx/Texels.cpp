/*
 * Makes the contents of a texture from ARGB pixels, from one colour or from a PNG file. The last
 * two only prepare pixels and pass them to fromArgb, which checks their number and converts each
 * into a word of the wanted format. The words are then stored as bytes in the machine's own order.
 */
#include "tools/builder/gfx/Texels.h"

#include <png.h>

#include <algorithm>

namespace builder {
namespace {

using gfx::tex::PixelFormat;

uint16_t toRgb565(gfx::Argb pixel) {
    auto const channel = [pixel](int shift, uint32_t largest) {
        // Adding 127 rounds to the nearest step: 128 of 255 becomes (128 * 31 + 127) / 255 = 16 of
        // 31. The alpha is dropped.
        return ((pixel >> shift & 0xFF) * largest + 127) / 255;
    };
    return static_cast<uint16_t>(channel(16, 31) << 11 | channel(8, 63) << 5 | channel(0, 31));
}

template <class Word>
Bytes converted(std::vector<gfx::Argb> const& pixels, Word (*convert)(gfx::Argb)) {
    std::vector<Word> words(pixels.size());
    std::ranges::transform(pixels, words.begin(), convert);
    auto const bytes = std::as_bytes(std::span(words));
    return {bytes.begin(), bytes.end()};
}

} // namespace

Texels Texels::fromArgb(uint16_t width, uint16_t height, std::vector<gfx::Argb> const& pixels,
                        PixelFormat format) {
    // Widened before multiplying, because the product of two 16-bit sides may overflow an int.
    if (pixels.size() != size_t{width} * height) {
        fail("the number of pixels doesn't fit the size of the texture");
    }
    switch (format) {
    case PixelFormat::Rgba8:
        return {width, height, format, converted(pixels, gfx::swapRedAndBlue)};
    case PixelFormat::Rgb565:
        return {width, height, format, converted(pixels, toRgb565)};
    default:
        fail("compressed texels must come ready-made");
    }
}

Texels Texels::filled(uint16_t width, uint16_t height, gfx::Argb color) {
    return fromArgb(width, height, std::vector(size_t{width} * height, color));
}

Texels Texels::fromPng(std::string const& path, PixelFormat format) {
    png_image png = {};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&png, path.c_str())) {
        fail("cannot open " + path + ": " + png.message);
    }
    // Opening has read only the header, so the size is known before any pixels are allocated. It
    // must fit 16 bits, as the call at the end narrows it.
    if (png.width > UINT16_MAX || png.height > UINT16_MAX) {
        fail(path + " is too large for a texture");
    }
    // These bytes are ARGB words on our little-endian targets.
    png.format = PNG_FORMAT_BGRA;
    std::vector<gfx::Argb> pixels(size_t{png.width} * png.height);
    // Converts to the format set above, whatever the file holds; pixels without alpha become
    // opaque. A row stride of 0 means rows without gaps, as fromArgb expects them.
    if (!png_image_finish_read(&png, nullptr, pixels.data(), 0, nullptr)) {
        fail("cannot read " + path + ": " + png.message);
    }
    return fromArgb(png.width, png.height, pixels, format);
}

} // namespace builder
