#pragma once

#include <cstdint>

namespace gfx::tex {

/// How texels are stored. Rows run from the top down, without padding.
enum class PixelFormat : uint32_t {
    /// The bytes R, G, B, A.
    Rgba8,
    /// Little-endian words, with red in the top five bits.
    Rgb565,
    /// Blocks of 4 by 4 texels, for drivers that have the extension.
    Etc1,
    Dxt5,
    Count
};

/// The size of a picture in a valid format.
uint64_t pictureBytes(PixelFormat format, uint32_t width, uint32_t height);

/// Whether the driver takes a valid format.
bool isSupported(PixelFormat format);

} // namespace gfx::tex
