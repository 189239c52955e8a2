/*
 * Paints the debug view of a movie in layers: the backdrop, the movie, then the lines about its
 * controllers. Each layer covers the one before, so the order in `render` matters. The movie's
 * place is worked out as fractions of the screen, which go to the instance as they are and to the
 * font library as pixels. The settings only choose between ways of drawing; painting changes none
 * of them.
 */
#include "game/swfview/MoviePreview.h"

#include "font3/FontLibrary.h"
#include "swf/FlashInstance.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace swf {
namespace {

constexpr gfx::Argb black = 0xFF000000;
constexpr gfx::Argb grey = 0xFF888888;
constexpr float squareSize = 20;

constexpr float infoLeft = 20;
constexpr float infoTop = 50;
constexpr float infoColumnGap = 50;
constexpr float infoLineGap = 5;

void fillScreen(gfx::Argb color) {
    dmenu::fillRect({0, 0}, dmenu::getScreenSize(), color);
}

/// Centred: as large as fits, or pixel for pixel.
ScreenRect layoutPreview(FlashInstance const& instance, bool fitsScreen) {
    math::Vector2 const screen = dmenu::getScreenSize();
    float width = instance.getOriginalMovieWidth() / screen.x;
    float height = instance.getOriginalMovieHeight() / screen.y;
    // Dividing both sides by the longer one brings it to 1 and keeps the proportions. A 400x400
    // movie on a 1600x800 screen has the sides 0.25 and 0.5, which become 0.5 and 1, so it spans
    // 0.25 to 0.75 across and the full height. A movie without a size is left alone, as it would
    // divide by zero.
    if (float const longer = std::max(width, height); fitsScreen && longer > 0) {
        width /= longer;
        height /= longer;
    }
    return {0.5f - width / 2, 0.5f - height / 2, 0.5f + width / 2, 0.5f + height / 2};
}

gfx::rhw::Viewport toViewport(ScreenRect const& rect) {
    constexpr float largestSide = 1 << 24;
    math::Vector2 const screen = dmenu::getScreenSize();
    // A movie shown pixel for pixel can be larger than the screen and start at a negative
    // position, which becomes 0 here. Converting a negative, too large or NaN float to an unsigned
    // integer is undefined; `fmax` also turns NaN into 0.
    auto const toPixels = [](float value) {
        return static_cast<uint32_t>(std::fmin(std::fmax(value, 0.0f), largestSide));
    };
    gfx::rhw::Viewport viewport;
    viewport.x = toPixels(rect.x0 * screen.x);
    viewport.y = toPixels(rect.y0 * screen.y);
    viewport.width = toPixels(rect.width() * screen.x);
    viewport.height = toPixels(rect.height() * screen.y);
    return viewport;
}

} // namespace

char const* MoviePreview::getDisplayName(char const* path) {
    // Null, empty and one-character paths all count as the root.
    return path && std::strlen(path) >= 2 ? path : "<root movie>";
}

void MoviePreview::render(FlashInstance* instance) const {
    _drawBackground();
    if (instance) {
        _drawMovie(*instance);
        _drawInfo(*instance);
    }
}

void MoviePreview::_drawBackground() const {
    fillScreen(_background == Background::Black ? black : grey);
    if (_background != Background::Checkerboard) {
        return;
    }
    math::Vector2 const screen = dmenu::getScreenSize();
    bool startsBlack = true;
    for (float y = 0; y < screen.y; y += squareSize, startsBlack = !startsBlack) {
        // Only every other square is painted, and the grey below shows as the rest. Rows start in
        // turn at 0 and 20, which makes the pattern.
        for (float x = startsBlack ? 0 : squareSize; x < screen.x; x += 2 * squareSize) {
            dmenu::fillRect({x, y}, {squareSize, squareSize}, black);
        }
    }
}

void MoviePreview::_drawMovie(FlashInstance& instance) const {
    ScreenRect const rect = layoutPreview(instance, _fitsScreen);
    instance.setRect(rect);

    // The movie's texts are sized as if its rectangle were the screen.
    font3::FontLibrary& fonts = *font3::FontLibrary::instance();
    gfx::rhw::Viewport const screenViewport = fonts.getViewport();
    fonts.setViewport(toViewport(rect));
    instance.render();
    // The library is shared, so later texts would be sized for the movie if its viewport stayed.
    fonts.setViewport(screenViewport);
}

void MoviePreview::_drawInfo(FlashInstance const& instance) const {
    if (_info == Info::None) {
        return;
    }
    if (_info == Info::OnBlack) {
        // This hides the movie, which has already been drawn.
        fillScreen(black);
    }
    // A first pass over the controllers finds the widest name, so that all statuses start in one
    // column. The column is measured from the screen's edge: a widest name of 100 puts it at 150.
    float column = infoColumnGap;
    for (MovieController const& controller : instance.getMovieControllers()) {
        column = std::max(column, _font.getWidth(getDisplayName(controller.path())) + infoColumnGap);
    }
    float y = infoTop;
    for (MovieController const& controller : instance.getMovieControllers()) {
        dmenu::MenuText const status =
            dmenu::formatText("| %s | %d / %d ", controller.isPlaying() ? "active  " : "disabled",
                              int(controller.currentFrame()), int(controller.numFrames()));
        auto const drawLine = [&](float offset, gfx::Argb color) {
            _font.draw(getDisplayName(controller.path()), infoLeft + offset, y + offset, color);
            _font.draw(status.c_str(), column + offset, y + offset, color);
        };
        if (_info == Info::OverTheMovie) {
            // A grey copy, one pixel right and down, keeps the text readable over the movie. It
            // must come before the white one, which would otherwise be covered.
            drawLine(1, grey);
        }
        drawLine(0, gfx::opaqueWhite);
        y += _font.getLineHeight() + infoLineGap;
    }
}

} // namespace swf
