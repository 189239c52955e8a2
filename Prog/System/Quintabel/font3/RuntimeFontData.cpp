/*
 * Builds font data on arrays of its own, either blank or copied from other data. The destructor
 * destroys the kerning arrays of all glyphs, so none of them may still belong to the source.
 */
#include "font3/RuntimeFontData.h"

#include <algorithm>

namespace font3 {

RuntimeFontData::RuntimeFontData(std::string_view fontName, uint32_t glyphCount) {
    // The extra character leaves room for a terminator. The chain stops at the first allocation
    // that fails.
    _isComplete = name.reset(static_cast<uint32_t>(fontName.size()) + 1) && glyphs.reset(glyphCount) &&
                  _lookup.reset(codeCount);
    if (_isComplete) {
        std::ranges::copy(fontName, name.begin());
        std::ranges::fill(_lookup, noGlyph);
        lookup = _lookup.data();
    }
}

RuntimeFontData::RuntimeFontData(FontData const& source) : FontData(source) {
    _isComplete = _lookup.assign({source.lookup, codeCount}) && glyphs.size() == source.glyphs.size();
    // The base's copy left this pointing at the source's table.
    lookup = _lookup.data();
    if (!_isComplete) {
        glyphs.clear();
    }
    // So far the glyphs lead to the source's kerning arrays.
    for (Glyph& glyph : glyphs) {
        if (glyph.kerning) {
            // A kerning array still shared with the source would be destroyed by this object's
            // destructor as well.
            glyph.kerning = mem::create<cstl::ArrayRuntime<GlyphKerning>>(mem::defaultPool(), *glyph.kerning);
        }
    }
}

RuntimeFontData::~RuntimeFontData() {
    for (Glyph const& glyph : glyphs) {
        mem::destroy(mem::defaultPool(), glyph.kerning);
    }
}

} // namespace font3
