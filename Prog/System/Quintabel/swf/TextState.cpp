/*
 * Holds one instance's text, font and formatter, and draws them. setText looks the text up as a
 * translation key and otherwise converts it to UTF-16, while setTextW takes finished text. Both
 * end in _show, which strips a scale prefix and passes the rest to the formatter. render sets
 * scale, colour, depth and box anew each time, since they may change between draws, then draws,
 * records the hit area and adds the highlight if asked.
 */
#include "swf/TextState.h"

#include "font3/FontLock.h"
#include "lang/LangCp.h"
#include "lang/StringTranslator.h"
#include "ovs/Log.h"
#include "swf/FlashInstance.h"
#include "swf/LogChannel.h"
#include "swf/Text.h"
#include "swf/TextHighlight.h"
#include "swf/prick/Pricker.h"

#include <cmath>
#include <cstdlib>
#include <optional>

namespace swf {
namespace {

using utils::Utf16;

/// With the terminator.
constexpr unsigned maxUntranslatedSize = 2048;
constexpr unsigned maxScaleSize = 16;

font3::BaseFont* createNamedFont(char const* name) {
    font3::FontLibrary* const library = font3::FontLibrary::instance();
    return library ? library->createFont(name) : nullptr;
}

font3::BaseFont* createInitialFont(Text const& text) {
    // Falls back from the named font to the default one. The result may still be null, and render
    // then draws nothing.
    font3::BaseFont* font = createNamedFont(text.fontName);
    if (!font) {
        OVS_LOG_ERROR(fontLogChannel) << "Text cannot create font: '" << text.fontName << "'; for label: '"
                                      << text.name << "'; using default font.";
        font = font3::FontLibrary::isInited() ? font3::FontLibrary::instance()->createDefaultFont() : nullptr;
    }
    if (font) {
        font->setUserScale(text.fontSize);
    } else {
        OVS_LOG_ERROR(fontLogChannel) << "Text cannot create even default font!";
    }
    return font;
}

font3::TextFormat formatOf(Text const& text) {
    font3::TextFormat format{.hAlign = text.hAlign, .vAlign = text.vAlign, .wrap = true};
    if (text.tabStops) {
        format.tabs.stops.assign(text.tabStops->begin(), text.tabStops->end());
    }
    return format;
}

/// Null for a text that is no key.
Utf16 const* findTranslation(char const* text) {
    auto* const translate = cstl::StringTranslator::findTranslation;
    return translate && *text ? translate(text) : nullptr;
}

/// Takes a leading "@z:<number>@" off the text, and gives the number.
std::optional<float> takeScalePrefix(Utf16 const*& text) {
    // "@z:1.5@Go" gives 1.5 and leaves "Go". The checks stop at the first mismatch, so a short
    // text isn't read past its terminator.
    if (text[0] != '@' || text[1] != 'z' || text[2] != ':') {
        return std::nullopt;
    }
    char number[maxScaleSize] = {};
    Utf16 const* end = text + 3;
    for (size_t length = 0; *end != '@'; ++end) {
        if (*end == 0) {
            return std::nullopt;
        }
        // Keeps 15 characters and the terminator. The scan still runs on to the '@', so that a
        // longer number is removed from the text whole.
        if (length + 1 < maxScaleSize) {
            // Nothing beyond ASCII can be a part of a number.
            number[length++] = *end < 0x80 ? static_cast<char>(*end) : '?';
        }
    }
    text = end + 1;
    float const scale = std::strtof(number, nullptr);
    // What isn't a number, such as "@z:abc@", also gives 0, and _show uses that instead of the
    // field's own scale.
    return std::isfinite(scale) ? scale : 0;
}

/// The two edges of a box of this size that is aligned with `anchor`.
std::pair<float, float> edgesAround(float anchor, float size, uint32_t align, font3::Align startAlign,
                                    font3::Align endAlign) {
    // With the anchor at 0.5 and a size of 0.2, centre gives 0.4 to 0.6, start 0.5 to 0.7 and end
    // 0.3 to 0.5. An unknown code gives an empty box at the anchor.
    if (align == font3::AlignCenter) {
        return {anchor - size / 2, anchor + size / 2};
    }
    return {align == endAlign ? anchor - size : anchor, align == startAlign ? anchor + size : anchor};
}

} // namespace

TextState::TextState(Text const& character)
    : color(character.color), _character(character), _font(createInitialFont(character)), _formatter(_font) {
    _formatter.setFormat(formatOf(character));
    setText(character.name);
    // A starting text that is no key sets the scale for later texts without a prefix: after
    // "@z:0.5@Go", "Stop" is drawn at 0.5 too. A translation's prefix counts for that text only.
    if (!findTranslation(getText())) {
        _ownFontScale = _fontScale;
    }
}

TextState::~TextState() {
    _replaceFont(nullptr);
}

void TextState::setText(char const* text) {
    if (!text) {
        OVS_LOG_ERROR(textLogChannel) << "setText was called with null text!";
        return;
    }
    std::string_view const characters = text;
    if (!_narrowText.assign(characters)) {
        OVS_LOG_ERROR(playerLogChannel)
            << "label: '" << _character.name << "', not enough memory to allocate for text: " << text;
        return;
    }

    if (Utf16 const* const translation = findTranslation(getText())) {
        _show(translation);
    } else {
        Utf16 converted[maxUntranslatedSize];
        ovs::LangCPUnicodeWE1252.toUnicode(getText(), converted, maxUntranslatedSize);
        _show(converted);
    }
}

void TextState::setTextW(Utf16 const* text) {
    // Otherwise the text of an earlier setText would remain here.
    _narrowText.assign({});
    _show(text);
}

void TextState::_show(Utf16 const* text) {
    // takeScalePrefix moves the pointer past the prefix. Null is let through with the field's own
    // scale.
    std::optional<float> const scale = text ? takeScalePrefix(text) : std::nullopt;
    _fontScale = scale.value_or(_ownFontScale);
    _formatter.setText(text);
}

void TextState::setFont(char const* name) {
    _replaceFont(createNamedFont(name));
}

void TextState::_replaceFont(font3::BaseFont* font) {
    // The formatter lets go of the old font before the library destroys it.
    _formatter.setFont(font);
    if (font3::FontLibrary* const library = font3::FontLibrary::instance()) {
        library->destroyFont(_font);
    }
    _font = font;
}

void TextState::render(RenderContext const& context) {
    if (!_font) {
        return;
    }
    font3::FontLock const lock(font3::FontLock::Drawing);
    _font->setUserScale(_drawScale(context));
    _formatter.setColor(color);
    _formatter.setDepth(context.depth);
    _formatter.setRect(_boxInPixels(context));
    _formatter.draw();
    // The bounds must be read after the text is drawn and before the highlight draws its shifted
    // copy.
    _recordHit(context);
    if (isHighlighted) {
        drawTextHighlight(_formatter, context);
    }
}

float TextState::_drawScale(RenderContext const& context) const {
    // The length of a movie pixel's upper edge, however that is turned.
    float const enlargement =
        std::hypot(context.transform.a / context.baseScaleX, context.transform.c / context.baseScaleY);
    float const scale = enlargement * _fontScale;
    ScreenRect const& rect = context.instance.getRect();
    return context.instance.getScaleFontsByRect() ? scale * std::min(rect.width(), rect.height()) : scale;
}

font3::Rect TextState::_boxInPixels(RenderContext const& context) const {
    auto const [left, right] =
        edgesAround(context.transform.tx, boxWidth, _character.hAlign, font3::AlignLeft, font3::AlignRight);
    auto const [top, bottom] =
        edgesAround(context.transform.ty, boxHeight, _character.vAlign, font3::AlignTop, font3::AlignBottom);

    // Glyphs are drawn in pixels, which the HUD renderer's 2D transform doesn't touch.
    rend::FastHUDRenderer::Rect const target = context.hud.getTargetRect();
    // A target from 0.25 to 0.75 puts 0.1 at 0.3.
    auto const mapX = [&](float x) { return target.x0 + x * (target.x1 - target.x0); };
    auto const mapY = [&](float y) { return target.y0 + y * (target.y1 - target.y0); };
    return font3::rectUCSToScreen({mapX(left), mapY(top), mapX(right), mapY(bottom)});
}

void TextState::_recordHit(RenderContext const& context) const {
    if (prick::Pricker* const hitTester = prick::Pricker::instance()) {
        auto const [left, top, right, bottom] = _formatter.getDrawnBounds();
        // Two triangles cover the whole rectangle, so the gaps between glyphs are hit as well.
        prick::Pricker::Point const triangles[] = {{left, top, 0, 0},     {right, top, 0, 0},
                                                   {right, bottom, 0, 0}, {left, top, 0, 0},
                                                   {right, bottom, 0, 0}, {left, bottom, 0, 0}};
        hitTester->record(context.instance, _character, triangles, context.depth);
    }
}

} // namespace swf
