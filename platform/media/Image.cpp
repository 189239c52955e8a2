/*
 * Turns a PNG file into a `Bitmap`: Cairo decodes it, the result is redrawn into a bitmap of the
 * usual format, and its colours are coarsened on request. A failed load shows up when `Construct`
 * refuses the decoded size, and only then is Cairo's status asked for the reason.
 */
#include "platform/media/Image.h"

#include "platform/base/Log.h"
#include "platform/base/Parsing.h"
#include "platform/graphics/Painter.h"
#include "platform/io/Paths.h"

#include <cairo.h>

namespace Tizen::Media {
namespace {

double densityInName(std::string_view path) {
    constexpr std::string_view ending = "x.png";
    constexpr double maxDensity = 8;
    size_t const at = path.rfind('@');
    if (at == std::string_view::npos || !path.ends_with(ending)) {
        return 1;
    }
    path.remove_suffix(ending.size());
    double const density = platform::parseNumber<double>(path.substr(at + 1)).value_or(1);
    return density >= 1 && density <= maxDensity ? density : 1;
}

void reduceToRgb565(Graphics::Bitmap& bitmap) {
    for (std::uint32_t& pixel : bitmap.Lock()) {
        // Keeps 5 bits of red, 6 of green and 5 of blue. A red of 0x87 becomes 0x80, then 0x84
        // with its top bits repeated.
        std::uint32_t const kept = pixel & 0xF8FCF8;
        // The top bits are repeated below, so that white stays white.
        pixel = 0xFF000000 | kept | (kept >> 5 & 0x070007) | (kept >> 6 & 0x000300);
    }
    bitmap.Unlock();
}

} // namespace

std::unique_ptr<Graphics::Bitmap> Image::DecodeN(Base::String const& path,
                                                 Graphics::PixelFormat format) const {
    if (path.EndsWith("/")) {
        return nullptr;
    }
    std::string const file = platform::hostPath(path);
    Graphics::Bitmap const decoded(cairo_image_surface_create_from_png(file.c_str()));
    auto bitmap = std::make_unique<Graphics::Bitmap>();
    if (IsFailed(bitmap->Construct(decoded.GetSizeInPixels()))) {
        bool const isMissing = cairo_surface_status(decoded.GetSurface()) == CAIRO_STATUS_FILE_NOT_FOUND;
        platform::log(platform::logTag, "cannot load the picture %s: %s", file.c_str(),
                      isMissing ? "file not found" : "not a readable PNG file");
        return nullptr;
    }
    // Cairo picks a pixel format to suit the file, while a bitmap always has the same one.
    platform::Painter(*bitmap).drawBitmap({0, 0, decoded.GetWidth(), decoded.GetHeight()}, decoded);
    if (format == Graphics::PixelFormat::Rgb565) {
        reduceToRgb565(*bitmap);
    }
    bitmap->SetDensity(densityInName(file));
    return bitmap;
}

} // namespace Tizen::Media
