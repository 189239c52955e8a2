#pragma once

#include "gfx/Color.h"
#include "gfx/tex/PixelFormat.h"
#include "tools/builder/Output.h"

namespace builder {

/// The picture of a texture, as it is stored.
struct Texels {
    /// `pixels` are ARGB words, top row first. They can be converted to either uncompressed format.
    static Texels fromArgb(uint16_t width, uint16_t height, std::vector<gfx::Argb> const& pixels,
                           gfx::tex::PixelFormat format = gfx::tex::PixelFormat::Rgba8);
    static Texels filled(uint16_t width, uint16_t height, gfx::Argb color);
    static Texels fromPng(std::string const& path,
                          gfx::tex::PixelFormat format = gfx::tex::PixelFormat::Rgba8);

    uint16_t width;
    uint16_t height;
    gfx::tex::PixelFormat format;
    Bytes bytes;
};

} // namespace builder
