#pragma once

#include "platform/base/String.h"
#include "platform/graphics/Bitmap.h"

namespace Tizen::Media {

/// Decodes picture files.
class Image {
public:
    /// Reads a PNG file; null when that fails, which is logged unless the path names just a folder. `Rgb565`
    /// gives an opaque picture of that depth. A name like "rose@2x.png" sets the bitmap's density.
    std::unique_ptr<Graphics::Bitmap> DecodeN(Base::String const& path, Graphics::PixelFormat format) const;
};

} // namespace Tizen::Media
