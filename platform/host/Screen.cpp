/*
 * Keeps the latest GL picture, controls and message box as separate layers, and puts them together
 * on request. Finished layers are swapped or moved in under the mutex, so that `compose` gets each
 * of them whole, and the observer then hears of the change. Screenshots go through `compose` too,
 * with a bitmap of their own.
 */
#include "platform/host/Screen.h"

#include "platform/base/Log.h"
#include "platform/graphics/Painter.h"
#include "platform/host/Environment.h"

#include <cairo.h>

#include <algorithm>

namespace platform {
namespace {

constexpr std::uint32_t opaqueBlack = 0xFF000000;

// On a little-endian machine the bytes R, G, B, A read as 0xAABBGGRR. Red and blue change places
// and alpha is replaced: 0x80112233 becomes 0xFF332211.
std::uint32_t rgbaBytesToOpaqueArgb(std::uint32_t pixel) {
    return opaqueBlack | (pixel & 0xFF) << 16 | (pixel & 0xFF00) | (pixel >> 16 & 0xFF);
}

} // namespace

Screen& Screen::instance() {
    static Screen screen;
    return screen;
}

void Screen::setObserver(std::function<void()> observer) {
    std::lock_guard lock(_mutex);
    // It will be called with the mutex held, so it must not call anything here that locks, and it
    // must not be empty.
    _observer = std::move(observer);
}

void Screen::swapGlPicture(std::vector<std::uint32_t>& pixels, Dimension size) {
    std::lock_guard lock(_mutex);
    _glPixels.swap(pixels);
    _glSize = size;
    _observer();
}

void Screen::swapControls(Bitmap& layer) {
    std::lock_guard lock(_mutex);
    std::swap(_controls, layer);
    _observer();
}

void Screen::setDialog(Bitmap layer) {
    std::lock_guard lock(_mutex);
    _dialog = std::move(layer);
    _observer();
}

void Screen::clear() {
    std::lock_guard lock(_mutex);
    _glPixels = std::vector<std::uint32_t>();
    _glSize = {};
    _controls = _dialog = {};
}

Bitmap Screen::createLayer() {
    Bitmap layer;
    layer.Construct(environment::screenSize());
    layer.SetDensity(environment::layoutScale());
    return layer;
}

void Screen::compose(Bitmap& picture) {
    std::lock_guard lock(_mutex);
    // Has to come first, since it overwrites every pixel with an opaque one.
    _copyGlPicture(picture);
    Painter painter(picture);
    for (Bitmap const* layer : {&_controls, &_dialog}) {
        painter.drawTurnedBitmap({}, *layer, {}, 0);
    }
}

bool Screen::saveScreenshot(std::string const& path) {
    Bitmap picture = createLayer();
    // The lock is held just for this step, so writing the file does not hold up the threads that
    // hand in layers.
    compose(picture);
    cairo_status_t const status = cairo_surface_write_to_png(picture.GetSurface(), path.c_str());
    if (status != CAIRO_STATUS_SUCCESS) {
        log(logTag, "cannot save the screenshot %s: %s", path.c_str(), cairo_status_to_string(status));
    }
    return status == CAIRO_STATUS_SUCCESS;
}

void Screen::_copyGlPicture(Bitmap& picture) const {
    Dimension const size = picture.GetSizeInPixels();
    std::span<std::uint32_t> const pixels = picture.Lock();
    if (_glSize == size) {
        for (int y = 0; y < size.height; ++y) {
            // The rows are stored from the bottom up: with 720 of them, y = 0 at the top takes row
            // 719.
            auto const row = _glPixels.begin() + (size.height - 1 - y) * size.width;
            std::transform(row, row + size.width, pixels.begin() + y * size.width, rgbaBytesToOpaqueArgb);
        }
    } else if (_glPixels.empty()) {
        // Without a GL picture, the controls stand on black.
        std::ranges::fill(pixels, opaqueBlack);
    } else {
        // A surface of another size is stretched over the screen.
        auto target = pixels.begin();
        for (int y = size.height - 1; y >= 0; --y) {
            // Dividing before the last multiplication lands on the start of a whole row. For a
            // 640x360 surface on a 1280x720 screen, y = 719 gives 719 * 360 / 720 = 359, the last
            // row, and x = 1279 gives column 639, so neither runs past the end.
            auto const row = _glPixels.begin() + y * _glSize.height / size.height * _glSize.width;
            for (int x = 0; x < size.width; ++x) {
                *target++ = rgbaBytesToOpaqueArgb(row[x * _glSize.width / size.width]);
            }
        }
    }
    picture.Unlock();
}

} // namespace platform
