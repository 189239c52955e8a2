#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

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

/// Makes a whole picture the contents of the bound GL texture.
void uploadPicture(PixelFormat format, uint32_t width, uint32_t height, std::span<std::byte const> texels);

} // namespace gfx::tex
