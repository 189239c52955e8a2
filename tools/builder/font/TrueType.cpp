// The half of FontBuilder that needs FreeType.

#include "tools/builder/font/FontBuilder.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <memory>

namespace builder {
namespace {

// FreeType gives advances and kerning in 26.6 fixed point.
constexpr int unitsPerPixel = 64;

struct Rasterised {
    FontBuilder::Glyph glyph;
    FT_UInt index;
    /// How far the picture reaches out on either side of the advance, as that of a "j" or an "f" may.
    int leftOverhang;
    int rightOverhang;
};

// Widens the picture to the whole advance and adds what reaches out on either side. With a
// bitmap_left of -2, 5 columns and an advance of 4, the left overhang is 2, the right one 0 and
// the width 6; the bitmap then starts at column 2 - 2 = 0.
Rasterised rasterise(FT_Face face, uint32_t code) {
    if (FT_Load_Char(face, code, FT_LOAD_RENDER | FT_LOAD_NO_BITMAP | FT_LOAD_TARGET_LIGHT) != 0) {
        fail("cannot rasterise the character " + std::to_string(code));
    }
    FT_GlyphSlotRec const& slot = *face->glyph;
    auto const columns = static_cast<int>(slot.bitmap.width);
    auto const rows = static_cast<int>(slot.bitmap.rows);
    auto const advance = static_cast<int>(slot.advance.x / unitsPerPixel);
    int const leftOverhang = std::max(-slot.bitmap_left, 0);
    int const rightOverhang = std::max(slot.bitmap_left + columns - advance, 0);

    FontBuilder::Glyph glyph{code, leftOverhang + advance + rightOverhang, rows, slot.bitmap_top};
    glyph.coverage.resize(static_cast<size_t>(glyph.width * rows));
    for (int y = 0; y < rows; ++y) {
        // Goes row by row, as the pitch of the bitmap may differ from its width and from that of
        // the picture. The pixels must be copied out, since the next character loaded reuses the
        // slot.
        std::copy_n(slot.bitmap.buffer + y * slot.bitmap.pitch, columns,
                    glyph.coverage.begin() + y * glyph.width + leftOverhang + slot.bitmap_left);
    }
    return {std::move(glyph), FT_Get_Char_Index(face, code), leftOverhang, rightOverhang};
}

/// A glyph advances by its whole picture, so kerning also has to take the overhangs back.
int kerningBetween(FT_Face face, Rasterised const& left, Rasterised const& right) {
    FT_Vector kerning{};
    FT_Get_Kerning(face, left.index, right.index, FT_KERNING_DEFAULT, &kerning);
    // A kerning of -64 units between overhangs of 1 and 2 pixels gives -1 - 1 - 2 = -4.
    return static_cast<int>(kerning.x / unitsPerPixel) - left.rightOverhang - right.leftOverhang;
}

} // namespace

FontBuilder& FontBuilder::addTrueType(std::string const& path, int size,
                                      std::vector<CodeRange> const& ranges) {
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    if (FT_Init_FreeType(&library) != 0 || FT_New_Face(library, path.c_str(), 0, &face) != 0 ||
        FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(size)) != 0) {
        fail("cannot read the font " + path);
    }

    std::vector<Rasterised> characters;
    for (CodeRange const& range : ranges) {
        for (uint32_t code = range.first; code <= range.last; ++code) {
            // Index 0 means that the font lacks the character.
            if (FT_Get_Char_Index(face, code) != 0) {
                characters.push_back(rasterise(face, code));
            }
        }
    }
    // Waits until the characters are all rasterised, because the amount for a pair depends on the
    // overhangs of both. Pairs are formed within one call only: ranges added by separate calls get
    // no kerning between them.
    for (Rasterised& left : characters) {
        for (Rasterised const& right : characters) {
            if (int const amount = kerningBetween(face, left, right)) {
                left.glyph.kerning.push_back({static_cast<int32_t>(right.glyph.code), amount});
            }
        }
        add(left.glyph);
    }
    // This releases the face as well.
    FT_Done_FreeType(library);
    return *this;
}

} // namespace builder
