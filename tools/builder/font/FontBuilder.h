#pragma once

#include "font3/FontData.h"
#include "tools/builder/Image.h"

#include <string>

namespace builder {

/// Writes a bitmap font: pictures of glyphs, which it packs into a texture of the font's name.
///
///     builder::FontBuilder font("Main");
///     font.nativeResolution = {1280, 720};
///     font.addTrueType("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf", 32, {{' ', '~'}, {0x410, 0x44F}});
///     font.writeTo(dataFolder);
class FontBuilder {
public:
    struct Glyph {
        uint32_t code;
        /// Also the advance, so the picture includes its side bearings.
        int width;
        int height;
        /// From the top edge down to the baseline.
        int top;
        /// A byte for each pixel, top row first; empty for a solid box.
        std::vector<uint8_t> coverage = {};
        std::vector<font3::GlyphKerning> kerning = {};
    };

    /// Both ends are included.
    struct CodeRange {
        uint32_t first;
        uint32_t last;
    };

    explicit FontBuilder(std::string name) : _name(std::move(name)) {}

    FontBuilder& add(Glyph glyph);
    /// Rasterises those of the characters that a font file has, with their kerning. The size is in pixels.
    FontBuilder& addTrueType(std::string const& path, int size, std::vector<CodeRange> const& ranges);

    std::string const& name() const { return _name; }
    /// "fonts/<name>.fnt"
    std::string path() const { return "fonts/" + _name + ".fnt"; }
    /// Adds the font's data, without the reference to its texture.
    font3::FontData& addTo(Image& image) const;
    Bytes file() const;
    /// Writes that file and the texture's below a data folder.
    void writeTo(std::string const& folder) const;

    font3::NativeResolution nativeResolution = {};
    int letterSpace = 0;
    int lineSpace = 0;

private:
    struct PackedGlyph : Glyph {
        int x;
        int y;
    };

    std::string _textureName() const { return "font_" + _name; }
    uint16_t _textureHeight() const;

    std::string _name;
    std::vector<PackedGlyph> _glyphs;
    /// The glyphs stand in rows: where the next one goes, and the lower edge of all so far.
    int _penX = 0;
    int _rowY = 0;
    int _bottom = 0;
};

} // namespace builder
