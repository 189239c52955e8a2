#pragma once

#include "font3/FontBaker.h"
#include "font3/FontRenderAffector.h"
#include "font3/TextBuffer.h"
#include "font3/TextFormat.h"
#include "gfx/ResourceUnloader.h"
#include "str/Utf.h"

#include <atomic>

namespace font3 {

/// Convert between fractions of the viewport and its pixels. Without a device they warn and change nothing.
Rect rectUCSToScreen(Rect const& rect);
Rect rectScreenToUCS(Rect const& rect);

struct TextWord {
    utils::Utf16 const* start;
    /// 0 for a tab.
    uint32_t length;
    float width;
};

struct TextLine {
    /// Leading spaces included.
    utils::Utf16 const* start = nullptr;
    /// Up to the end of the last word.
    uint32_t length = 0;
    /// The words and the gaps between them.
    float width = 0;
    cstl::ArrayPooled<TextWord> words;
    /// The most words that any layout has put here.
    uint32_t peakWordCount = 0;
};

/// Lays a UTF-16 text out in a box: lines, word wrapping, tabs and alignment. Each change lays out at once
/// and keeps the glyph quads, so that drawing only replays them. A setter that changes nothing costs a
/// comparison.
///
/// It belongs to one thread at a time, and needs a font that outlives its use here.
class TextFormatter final : private gfx::IUnloadableResource {
public:
    /// `font` and `text` may be null. Without a `rect` the box is the whole viewport.
    explicit TextFormatter(BaseFont const* font = nullptr, utils::Utf16 const* text = nullptr,
                           TextFormat format = {}, Rect const* rect = nullptr);
    TextFormatter(TextFormatter const&) = delete;
    TextFormatter& operator=(TextFormatter const&) = delete;
    ~TextFormatter();

    /// Without a font there are no lines, and nothing is drawn.
    void setFont(BaseFont const* font);
    /// Copies the text; null is the empty one.
    void setText(utils::Utf16 const* text);
    void setFormat(TextFormat const& format);
    /// Glyphs are clipped at its top and bottom, and a tenth of its width outside its sides.
    void setRect(Rect const& rect);
    void setColor(gfx::Argb color) { _recolor.color = color; }
    /// Moves the text, in pixels, before it is clipped.
    void setOffset(float x, float y);
    /// For the HUD renderer. At first 0, in front of everything.
    void setDepth(float depth) { _translation.depth = depth; }

    BaseFont const* getFont() const { return _font; }
    utils::Utf16 const* getText() const { return _text.c_str(); }
    TextFormat const& getFormat() const { return _format; }
    Rect const& getRect() const { return _rect; }

    /// Lays out again, whether or not anything has changed.
    void reformatText();
    /// Lays out again if the font's scale or its glyphs have changed meanwhile.
    void reformatIfStale();

    /// Brings the layout up to date and draws it through the HUD renderer. For the thread that draws.
    void draw();
    /// The pixels that the latest `draw` covered; all zero when it drew nothing.
    Rect const& getDrawnBounds() const { return _drawnBounds; }

    std::span<TextLine const> getLines() const { return {_lines.data(), _lineCount}; }
    /// From the top of the box to the top of a line, in pixels. Needs a font.
    float lineOffsetY(uint32_t line) const;
    /// Hands the glyphs of a line to `renderer`, unclipped and in black.
    void renderLine(uint32_t line, FontRenderer& renderer);
    FontBaker& getBaker() { return _baker; }

private:
    int unload() override;
    int reload() override;

    bool _isStale() const;
    /// The width of one space with the letter spacing on both of its sides.
    float _wordGap() const;
    /// Gives the start of the next line.
    utils::Utf16 const* _layoutLine(utils::Utf16 const* start, TextLine& line) const;
    /// The word or tab at `start`, for a pen that stands `pen` pixels into the line.
    TextWord _measureWord(utils::Utf16 const* start, float pen) const;
    void _bake();

    BaseFont const* _font;
    TextFormat _format;
    Rect _rect;
    TextBuffer<utils::Utf16> _text;
    /// Slots, of which the first `_lineCount` are in use. The others keep their room for later layouts.
    cstl::ArrayPooled<TextLine> _lines;
    uint32_t _lineCount = 0;

    FontBaker _baker;
    FontCustomRecolorRenderAffector _recolor;
    FontClipRenderAffector _clip;
    FontTranslationRenderAffector _translation;
    Rect _drawnBounds;

    float _bakedScale = -1;
    uint32_t _bakedEpoch = 0;
    /// The text has more different glyphs than its font can hold at once, so the baked quads are of no use.
    bool _outgrowsGlyphCache = false;
    std::atomic<bool> _isDirty = false;
};

using TextFormatterW = TextFormatter;

} // namespace font3
