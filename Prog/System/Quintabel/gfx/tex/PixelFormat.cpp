/*
 * Answers questions of size, driver support and upload for a pixel format from one table, indexed
 * by the enum's value. Whether a row names an extension decides both the support check and which
 * GL upload call is used.
 */
#include "gfx/tex/PixelFormat.h"

#include "gfx/ios/oes20.h"

#include <GLES2/gl2.h>
#include <GLES2/gl2ext.h>

#include <iterator>

namespace gfx::tex {
namespace {

struct FormatInfo {
    uint32_t blockSide;
    uint32_t blockBytes;
    GLenum glFormat;
    /// For uncompressed formats.
    GLenum glType;
    /// For compressed ones.
    char const* extension;
};

// The rows must stay in the order of PixelFormat, since infoOf uses the enum's value as index. The
// assertion below catches a missing row, but not two exchanged ones.
constexpr FormatInfo formats[] = {
    {1, 4, GL_RGBA, GL_UNSIGNED_BYTE, nullptr},
    {1, 2, GL_RGB, GL_UNSIGNED_SHORT_5_6_5, nullptr},
    {4, 8, GL_ETC1_RGB8_OES, 0, "GL_OES_compressed_ETC1_RGB8_texture"},
    {4, 16, GL_COMPRESSED_RGBA_S3TC_DXT5_EXT, 0, "GL_EXT_texture_compression_s3tc"},
};
static_assert(std::size(formats) == static_cast<size_t>(PixelFormat::Count));

FormatInfo const& infoOf(PixelFormat format) {
    return formats[static_cast<size_t>(format)];
}

} // namespace

uint64_t pictureBytes(PixelFormat format, uint32_t width, uint32_t height) {
    FormatInfo const& info = infoOf(format);
    // Rounds up to whole blocks: a 5 by 5 Etc1 picture takes 2 * 2 * 8 = 32 bytes. The 64-bit
    // parameter keeps the rounding from wrapping.
    auto const blocks = [&](uint64_t texels) { return (texels + info.blockSide - 1) / info.blockSide; };
    return blocks(width) * blocks(height) * info.blockBytes;
}

bool isSupported(PixelFormat format) {
    char const* const extension = infoOf(format).extension;
    return !extension || gfx::ios::oes20::hasExtension(extension);
}

void uploadPicture(PixelFormat format, uint32_t width, uint32_t height, std::span<std::byte const> texels) {
    FormatInfo const& info = infoOf(format);
    if (info.extension) {
        // GL rejects compressed data whose byte count doesn't match the format and the size.
        glCompressedTexImage2D(GL_TEXTURE_2D, 0, info.glFormat, width, height, 0, texels.size(),
                               texels.data());
    } else {
        glTexImage2D(GL_TEXTURE_2D, 0, info.glFormat, width, height, 0, info.glFormat, info.glType,
                     texels.data());
    }
}

} // namespace gfx::tex
