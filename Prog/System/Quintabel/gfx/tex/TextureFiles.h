#pragma once

#include "gfx/tex/PixelFormat.h"

#include <string>
#include <string_view>

namespace gfx::tex {

/// The data-manager file that holds the record of the texture of this name.
inline std::string texturePath(std::string_view name) {
    return "Textures/" + std::string(name) + ".tex";
}

/// The file that holds its texels, behind a `TexelFileHeader`.
inline std::string texelPath(std::string_view name) {
    return texturePath(name) + "_data";
}

/// Repeats what the record says, so that two files that don't belong together are noticed.
struct TexelFileHeader {
    /// "TEXD"
    static constexpr uint32_t expectedMarker = 0x44584554;

    uint32_t marker;
    uint16_t width;
    uint16_t height;
    PixelFormat format;
};

static_assert(sizeof(TexelFileHeader) == 12);

} // namespace gfx::tex
