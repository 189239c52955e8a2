#include "font3/TextFormatter.h"

#include "cstl/StringView.h"
#include "font3/DrawText.h"
#include "font3/FontFastHudRenderer.h"
#include "font3/FontLock.h"
#include "font3/LogChannel.h"
#include "gfx/rhw/Device.h"
#include "ovs/Log.h"

#include <cmath>

namespace font3 {
namespace {

using utils::Utf16;

/// How much one layout may add to what earlier ones have needed.
constexpr uint32_t maxNewLines = 256;
constexpr uint32_t maxNewWordsInLine = 128;

/// In pixels: boxes that differ by less have the same size.
constexpr float sizeTolerance = 0.01f;

/// A carriage return, which other systems put in front of a newline, must not show.
bool isSpace(Utf16 character) {
    return character == ' ' || character == '\r';
}

Utf16 const* skipSpaces(Utf16 const* text) {
    while (isSpace(*text)) {
        ++text;
    }
    return text;
}

bool endsWord(Utf16 character) {
    return character == 0 || isSpace(character) || character == '\t' || character == '\n';
}

bool haveSameSize(Rect const& one, Rect const& other) {
    return std::abs(one.width() - other.width()) <= sizeTolerance &&
           std::abs(one.height() - other.height()) <= sizeTolerance;
}

Rect clipBoxOf(Rect const& rect) {
    float const left = rect.left - rect.width() / 10;
    float const right = rect.right + rect.width() / 10;
    return {std::min(left, right), std::min(rect.top, rect.bottom), std::max(left, right),
            std::max(rect.top, rect.bottom)};
}

/// Applies `convert(coordinate, side of the viewport)` to the four edges.
template <class Convert>
Rect convertRect(Rect const& rect, char const* direction, Convert convert) {
    gfx::rhw::Device const* const device = gfx::rhw::Device::instance();
    if (!device) {
        OVS_LOG_WARNING(formatterLogChannel) << "device is not exists: cannot convert " << direction;
        return rect;
    }
    auto const width = static_cast<float>(device->getViewport().width);
    auto const height = static_cast<float>(device->getViewport().height);
    return {convert(rect.left, width), convert(rect.top, height), convert(rect.right, width),
            convert(rect.bottom, height)};
}

} // namespace

Rect rectUCSToScreen(Rect const& rect) {
    return convertRect(rect, "UCS->Screen", std::multiplies());
}

Rect rectScreenToUCS(Rect const& rect) {
    return convertRect(rect, "Screen->UCS", std::divides());
}

TextFormatter::TextFormatter(BaseFont const* font, Utf16 const* text, TextFormat format, Rect const* rect)
    : _font(font),
      _format(std::move(format)),
      _rect(rect ? *rect : rectUCSToScreen({0, 0, 1, 1})),
      _lines(FontLibrary::configuration().pool),
      _recolor(FontFastHudRenderer::_inst),
      _clip(_recolor, clipBoxOf(_rect)),
      _translation(_clip) {
    gfx::ResourceUnloader::addResource(this);
    setText(text);
}

TextFormatter::~TextFormatter() {
    gfx::ResourceUnloader::removeResource(this);
}

int TextFormatter::unload() {
    _isDirty = true;
    return 0;
}

int TextFormatter::reload() {
    _isDirty = true;
    return 0;
}

void TextFormatter::setFont(BaseFont const* font) {
    if (font != _font) {
        _font = font;
        reformatText();
    }
}

void TextFormatter::setText(Utf16 const* text) {
    std::span const characters(text, cstl::stringLength(text));
    if (_text.equals(characters)) {
        return;
    }
    if (!_text.assign(characters)) {
        OVS_LOG_ERROR(formatterLogChannel) << "setText: not enough memory: text";
    }
    reformatText();
}

void TextFormatter::setFormat(TextFormat const& format) {
    if (format == _format) {
        return;
    }
    _format = format;
    if (format.hAlign != AlignLeft && !format.tabs.stops.empty()) {
        OVS_LOG_ERROR(formatterLogChannel) << "Trying to use tabs with non left-aligned text, unsupported "
                                              "(but perhaps will work with right-aligned text)";
    }
    reformatText();
}

void TextFormatter::setRect(Rect const& rect) {
    if (rect == _rect) {
        return;
    }
    FontLock const lock;
    bool const keepsLines = _font && haveSameSize(rect, _rect) && !_isStale();
    _rect = rect;
    _clip.box = clipBoxOf(rect);
    if (keepsLines) {
        _bake();
    } else {
        reformatText();
    }
}

void TextFormatter::setOffset(float x, float y) {
    _translation.x = x;
    _translation.y = y;
}

bool TextFormatter::_isStale() const {
    bool const lostGlyphs = !_outgrowsGlyphCache && _font->getGlyphEpoch() != _bakedEpoch;
    return _isDirty || lostGlyphs || _font->totalScale() != _bakedScale;
}

void TextFormatter::reformatIfStale() {
    FontLock const lock;
    if (_font && _isStale()) {
        reformatText();
    }
}

void TextFormatter::reformatText() {
    FontLock const lock;
    _isDirty = false;
    _lineCount = 0;
    if (!_font) {
        _baker.reset(0);
        return;
    }

    uint32_t const maxLines = _lines.size() + maxNewLines;
    for (Utf16 const* position = _text.c_str(); *position != 0; ++_lineCount) {
        if (_lineCount == maxLines) {
            OVS_LOG_ERROR(formatterLogChannel) << "reformatText: too many lines";
            break;
        }
        if (_lineCount == _lines.size() &&
            !_lines.pushGrowing({.words = cstl::ArrayPooled<TextWord>(_lines.pool())})) {
            OVS_LOG_ERROR(formatterLogChannel) << "reformatText: not enough memory: lines";
            break;
        }
        position = _layoutLine(position, _lines[_lineCount]);
    }
    _bakedScale = _font->totalScale();
    _bake();
}

float TextFormatter::_wordGap() const {
    return _font->totalScale() * (_font->getWordSpace() + 2 * _font->getLetterSpace());
}

Utf16 const* TextFormatter::_layoutLine(Utf16 const* start, TextLine& line) const {
    float const gap = _wordGap();
    float const maxWidth = std::abs(_rect.width()) + sizeTolerance;
    uint32_t const maxWords = line.peakWordCount + maxNewWordsInLine;
    line.start = start;
    line.length = 0;
    line.width = 0;
    line.words.clear();

    bool hasLostWords = false;
    Utf16 const* position = skipSpaces(start);
    for (uint32_t count = 0; *position != 0 && *position != '\n'; ++count) {
        if (count == maxWords) {
            OVS_LOG_ERROR(formatterLogChannel) << "reformatText: too many words";
            break;
        }
        TextWord const word = _measureWord(position, line.width);
        float const newWidth = count == 0 ? word.width : line.width + gap + word.width;
        if (_format.wrap && count > 0 && newWidth > maxWidth) {
            break;
        }
        if (!hasLostWords && line.words.pushGrowing(word)) {
            line.width = newWidth;
            line.length = static_cast<uint32_t>(position - start) + word.length;
        } else if (!std::exchange(hasLostWords, true)) {
            OVS_LOG_ERROR(formatterLogChannel) << "reformatText: not enough memory: words";
        }
        position = skipSpaces(position + std::max(word.length, 1u));
    }
    line.peakWordCount = std::max(line.peakWordCount, line.words.size());
    return *position == '\n' ? position + 1 : position;
}

TextWord TextFormatter::_measureWord(Utf16 const* start, float pen) const {
    TextWord word{start, 0, 0};
    if (*start == '\t') {
        float const wordSpace = _font->totalScale() * _font->getWordSpace();
        float const stop = _format.tabs.findStop(_format.tabs.minDistance * wordSpace + pen, wordSpace);
        // A tab is a word like any other, so the gaps on both of its sides are a part of its distance.
        word.width = stop - pen - 2 * _wordGap();
        return word;
    }
    while (!endsWord(start[word.length])) {
        ++word.length;
    }
    float top, depth;
    measureText(_font, start, word.width, top, depth, static_cast<int>(word.length));
    return word;
}

void TextFormatter::_bake() {
    // Measuring has just brought all the glyphs in. If drawing them pushes any out, they don't fit together.
    uint32_t const epochBefore = _font->getGlyphEpoch();
    _baker.reset(_text.length());
    for (uint32_t line = 0; line < _lineCount; ++line) {
        renderLine(line, _baker);
    }
    _bakedEpoch = _font->getGlyphEpoch();
    _outgrowsGlyphCache = _bakedEpoch != epochBefore;
}

float TextFormatter::lineOffsetY(uint32_t line) const {
    FontLock const lock;
    float const scale = _font->totalScale();
    float const ascent = _font->getAscent();
    float const lineSpace = _font->getLineSpace();
    auto const count = static_cast<float>(_lineCount);
    float const textHeight =
        scale * (count * ascent + std::max(count - 1, 0.0f) * lineSpace + _font->getDescent());
    float const belowFirst = static_cast<float>(line) * (scale * (ascent + lineSpace));
    switch (_format.vAlign) {
    case AlignTop:
        return belowFirst;
    case AlignCenter:
        return (_rect.height() - textHeight) * 0.5f + belowFirst;
    case AlignBottom:
        return _rect.height() - textHeight + belowFirst;
    default:
        return 0;
    }
}

void TextFormatter::renderLine(uint32_t index, FontRenderer& renderer) {
    FontLock const lock;
    TextLine const& line = _lines[index];
    float const baseline = _rect.top + lineOffsetY(index) + _font->totalScale() * _font->getAscent();
    float const spare = _rect.width() - line.width;
    float x = _rect.left;
    float gap = _wordGap();
    if (_format.hAlign == AlignRight) {
        x = _rect.right - line.width;
    } else if (_format.hAlign == AlignCenter) {
        x += spare * 0.5f;
    } else if (_format.hAlign == AlignJustified && line.words.size() > 1) {
        gap += spare / static_cast<float>(line.words.size() - 1);
    }

    for (TextWord const& word : line.words) {
        if (&renderer == &_baker) {
            _baker.setIndexBase(static_cast<uint32_t>(word.start - _text.c_str()));
        }
        drawText(_font, word.start, x, baseline, gfx::opaqueBlack, static_cast<int>(word.length), &renderer);
        x += word.width + gap;
    }
}

void TextFormatter::draw() {
    FontLock const lock(FontLock::Drawing);
    reformatIfStale();
    if (_outgrowsGlyphCache) {
        FontFastHudRenderer::_inst.resetDrawnBounds();
        for (uint32_t line = 0; line < _lineCount; ++line) {
            renderLine(line, _translation);
        }
    } else {
        _baker.draw(&_translation);
    }
    _drawnBounds = FontFastHudRenderer::_inst.drawnBounds();
}

} // namespace font3
