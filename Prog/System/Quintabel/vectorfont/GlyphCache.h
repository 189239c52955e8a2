#pragma once

#include "cstl/ArrayPooled.h"
#include "cstl/ExclusiveBidirectionalList.h"
#include "font3/BaseGlyph.h"

namespace vectorfont {

struct Glyph : font3::BaseGlyph {
    /// In whole pixels. The text layout uses none of them.
    float bearingX;
    float bearingY;
    float advance;
};

/// Keeps track of which glyph lies in which cell of a texture. Once all cells are taken, the least recently
/// used glyph gives up its own. A cell takes memory only from its first use on.
class GlyphCache {
public:
    struct Cell : cstl::ExclusiveBidirectionalList<Cell>::Item {
        /// Counted row by row.
        uint32_t index = 0;
        uint16_t code = 0;
        /// For the font, which counts. `take` leaves that of the glyph that gave way.
        uint64_t lastUse = 0;
        Glyph glyph = {};
    };

    GlyphCache(uint32_t cellCount, mem::PoolPtr const& pool) : _cellCount(cellCount), _byCode(pool) {}
    ~GlyphCache() { clear(); }

    /// The cell of a code, which counts as a use; or null.
    Cell* find(uint16_t code);
    /// A cell for a code that has none, for the caller to fill. Null, with an error logged, without any
    /// memory.
    Cell* take(uint16_t code);
    void clear();

    /// Counts the times that glyphs have lost their cells.
    uint32_t epoch() const { return _epoch; }

private:
    Cell** _lowerBound(uint16_t code);
    /// Null when all cells are in use, or memory has run out.
    Cell* _addCell();
    Cell* _evict();

    uint32_t const _cellCount;
    /// Sorted; owns the cells.
    cstl::ArrayPooled<Cell*> _byCode;
    /// Least recently used first.
    cstl::ExclusiveBidirectionalList<Cell> _byUse;
    uint32_t _epoch = 0;
};

} // namespace vectorfont
