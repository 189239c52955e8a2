/*
 * Wraps a shared cairo image surface as a bitmap whose size in layout units can differ from its
 * size in pixels. The density is stored in the surface as cairo's device scale, so copies share it
 * along with the pixels. Direct access to the pixels goes between `Lock` and `Unlock`, which keep
 * cairo's view of them in step.
 */
#include "platform/graphics/Bitmap.h"

#include <cairo.h>

#include <cmath>

namespace Tizen::Graphics {

Bitmap::Bitmap(cairo_surface_t* surface) : _surface(surface, cairo_surface_destroy) {}

result Bitmap::Construct(Dimension size) {
    if (size.width <= 0 || size.height <= 0) {
        return Result::InvalidArgument;
    }
    Bitmap const created(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, size.width, size.height));
    // Cairo reports failure through an error surface, not a null pointer. The old surface is
    // replaced only after this check, so a failed call leaves the bitmap as it was.
    if (cairo_surface_status(created.GetSurface()) != CAIRO_STATUS_SUCCESS) {
        return Result::OutOfRange;
    }
    *this = created;
    return Result::Success;
}

int Bitmap::GetWidth() const {
    // 150 pixels at a density of 1.5 give a width of 100.
    return static_cast<int>(std::round(GetSizeInPixels().width / _density()));
}

int Bitmap::GetHeight() const {
    return static_cast<int>(std::round(GetSizeInPixels().height / _density()));
}

Dimension Bitmap::GetSizeInPixels() const {
    if (IsEmpty() || cairo_surface_status(GetSurface()) != CAIRO_STATUS_SUCCESS) {
        return {};
    }
    return {cairo_image_surface_get_width(GetSurface()), cairo_image_surface_get_height(GetSurface())};
}

void Bitmap::SetDensity(double density) {
    if (!IsEmpty()) {
        cairo_surface_set_device_scale(GetSurface(), density, density);
    }
}

std::span<std::uint32_t> Bitmap::Lock() {
    if (IsEmpty()) {
        return {};
    }
    // Completes any drawing that cairo still holds back, so that the pixels are up to date.
    cairo_surface_flush(GetSurface());
    auto const [width, height] = GetSizeInPixels();
    return {reinterpret_cast<std::uint32_t*>(cairo_image_surface_get_data(GetSurface())),
            static_cast<size_t>(width) * height};
}

void Bitmap::Unlock() {
    if (!IsEmpty()) {
        // Tells cairo that the pixels may have changed without its knowledge, so that it uses no
        // stale copy.
        cairo_surface_mark_dirty(GetSurface());
    }
}

double Bitmap::_density() const {
    double density = 1;
    if (!IsEmpty()) {
        cairo_surface_get_device_scale(GetSurface(), &density, nullptr);
    }
    return density;
}

} // namespace Tizen::Graphics
