/*
 * Keeps hue, saturation and brightness as the state and derives the colour from them. Touches turn
 * positions into these shares, and painting turns the shares back into marker positions through
 * the same two rectangles, so both must use one geometry. `SetColor` does the reverse of
 * `fromHsv`.
 */
#include "platform/controls/ColorPicker.h"

#include "platform/host/InputEvent.h"
#include "platform/ui/Look.h"

#include <array>
#include <cmath>

namespace Tizen::Ui::Controls {

using namespace Graphics;
namespace look = platform::look;

namespace {

/// The hues between two neighbouring primary and secondary colours are a sector.
constexpr int sectorCount = 6;

/// Also the margin that keeps a marker at the edge from being cut off.
int markerRadius() {
    return look::scaled(20);
}

Color fromHsv(double hue, double saturation, double brightness) {
    // The three components follow one curve, shifted by the offset. For hue 0 the sectors are 5, 3
    // and 1, which gives an absence of 0, 1 and 1: at full saturation and brightness that is pure
    // red.
    auto const component = [&](int sectorOffset) {
        double const sector = std::fmod(sectorOffset + hue * sectorCount, sectorCount);
        double const absence = std::clamp(std::min(sector, 4 - sector), 0.0, 1.0);
        return static_cast<std::uint8_t>(std::round(255 * brightness * (1 - saturation * absence)));
    };
    return {component(5), component(3), component(1)};
}

double shareOf(int offset, int length) {
    // The clamp holds a drag beyond the edge at the edge, and `max` avoids dividing by zero in a
    // tiny control.
    return std::clamp(static_cast<double>(offset) / std::max(length, 1), 0.0, 1.0);
}

void paintMarker(platform::Painter& painter, double x, double y, Color color) {
    int const radius = markerRadius();
    Rectangle const centre{static_cast<int>(x), static_cast<int>(y)};
    painter.fillEllipse(centre.Inflated(radius, radius), Colors::White);
    painter.fillEllipse(centre.Inflated(radius * 3 / 4, radius * 3 / 4), color);
}

} // namespace

Color ColorPicker::GetColor() const {
    return fromHsv(_hue, _saturation, _brightness);
}

void ColorPicker::SetColor(Color color) {
    double const red = color.red;
    double const green = color.green;
    double const blue = color.blue;
    double const highest = std::max({red, green, blue});
    double const range = highest - std::min({red, green, blue});
    // A grey has no hue, and leaves the bar as it is.
    if (range > 0) {
        double const sector = highest == red     ? (green - blue) / range
                              : highest == green ? 2 + (blue - red) / range
                                                 : 4 + (red - green) / range;
        // A red with more blue than green has a negative sector, so a full turn is added first:
        // magenta gives -1, then 5, and a hue of 5/6.
        _hue = std::fmod(sector + sectorCount, sectorCount) / sectorCount;
    }
    _saturation = highest > 0 ? range / highest : 0;
    _brightness = highest / 255;
    _changed();
}

Rectangle ColorPicker::_field() const {
    int const margin = markerRadius();
    // Ends one and a half margins above the bar. With a radius of 20, a marker at the bottom edge
    // still stays 10 above it.
    return {margin, margin, GetWidth() - 2 * margin, _hueBar().y - margin * 5 / 2};
}

Rectangle ColorPicker::_hueBar() const {
    int const margin = markerRadius();
    int const height = look::scaled(52);
    return {margin, GetHeight() - height, GetWidth() - 2 * margin, height};
}

void ColorPicker::_paint(platform::Painter& painter) {
    Rectangle const field = _field();
    Color const pureHue = fromHsv(_hue, 1, 1);
    // The second gradient lies over the first, so colours get purer to the right and darker
    // downwards, as `_onTouch` reads them.
    painter.fillGradient(field, std::array{Colors::White, pureHue}, false);
    painter.fillGradient(field, std::array{Colors::Transparent, Colors::Black}, true);
    paintMarker(painter, field.x + _saturation * field.width, field.y + (1 - _brightness) * field.height,
                GetColor());

    Rectangle const bar = _hueBar();
    std::array<Color, sectorCount + 1> hues;
    for (int i = 0; i <= sectorCount; ++i) {
        hues[i] = fromHsv(static_cast<double>(i) / sectorCount, 1, 1);
    }
    painter.fillGradient(bar, hues, false);
    paintMarker(painter, bar.x + _hue * bar.width, bar.GetCenter().y, pureHue);
}

void ColorPicker::_onTouch(platform::TouchPhase phase, Point position) {
    Rectangle const field = _field();
    Color const before = GetColor();
    if (phase == platform::TouchPhase::Down) {
        // Where the finger comes down decides for the whole drag, so sliding from the field onto
        // the bar still changes the field.
        _isDraggingHue = position.y >= _hueBar().y - markerRadius() / 2;
    }
    if (_isDraggingHue) {
        // The bar shares the field's left edge and width.
        _hue = shareOf(position.x - field.x, field.width);
    } else {
        _saturation = shareOf(position.x - field.x, field.width);
        _brightness = 1 - shareOf(position.y - field.y, field.height);
    }
    _changed();
    // Compares the final colours: dragging the hue of a grey moves the marker but tells nobody.
    if (GetColor() != before) {
        _listeners.notify(&IColorChangeEventListener::OnColorChanged, *this, GetColor());
    }
}

} // namespace Tizen::Ui::Controls
