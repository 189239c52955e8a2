#pragma once

#include "platform/base/Result.h"
#include "platform/graphics/Geometry.h"

#include <cstdint>
#include <memory>
#include <span>

struct _cairo_surface;

namespace Tizen::Graphics {

enum class PixelFormat { Rgb565 = 1, Argb8888 = 2 };

/// A picture in memory: 0xAARRGGBB words with premultiplied alpha. Copies share their pixels, so a control
/// that is given a bitmap keeps it alive at no cost.
class Bitmap {
public:
    Bitmap() = default;
    /// Takes over a reference to an ARGB32 image surface.
    explicit Bitmap(_cairo_surface* surface);

    /// Transparent. Fails for a size that is not positive, or too large.
    result Construct(Dimension size);
    bool IsEmpty() const { return !_surface; }

    /// The size at which it is drawn: its pixels divided by its density.
    int GetWidth() const;
    int GetHeight() const;
    Dimension GetSizeInPixels() const;
    /// How many of its pixels go on one unit of the layout; 1 unless set.
    void SetDensity(double density);

    /// The pixels, row after row without gaps, until `Unlock`.
    std::span<std::uint32_t> Lock();
    void Unlock();

    _cairo_surface* GetSurface() const { return _surface.get(); }

private:
    double _density() const;

    std::shared_ptr<_cairo_surface> _surface;
};

} // namespace Tizen::Graphics
