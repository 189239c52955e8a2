/*
 * Maps character codes to texture cells through two orders of the same cells: an array sorted by
 * code for the search, and a list sorted by use for eviction. `take` does not look for a
 * duplicate, so it may only follow a `find` that missed.
 */
#include "vectorfont/GlyphCache.h"

#include "ovs/Log.h"
#include "vectorfont/LogChannel.h"

namespace vectorfont {

GlyphCache::Cell** GlyphCache::_lowerBound(uint16_t code) {
    return std::ranges::lower_bound(_byCode, code, {}, &Cell::code);
}

GlyphCache::Cell* GlyphCache::find(uint16_t code) {
    Cell** const position = _lowerBound(code);
    if (position == _byCode.end() || (*position)->code != code) {
        return nullptr;
    }
    _byUse.erase(**position);
    _byUse.push_back(**position);
    return *position;
}

GlyphCache::Cell* GlyphCache::take(uint16_t code) {
    Cell* cell = _addCell();
    if (!cell) {
        cell = _evict();
    }
    if (!cell) {
        OVS_LOG_ERROR(fontLogChannel) << "failed to initialize glyph cache for size: " << sizeof(Cell);
        return nullptr;
    }
    cell->code = code;
    // The position is searched only now, because an eviction has shifted the array.
    _byCode.insert(_lowerBound(code), cell);
    _byUse.push_back(*cell);
    return cell;
}

GlyphCache::Cell* GlyphCache::_addCell() {
    constexpr uint32_t firstRoom = 64;
    uint32_t const used = _byCode.size();
    // Evicted cells keep their index, so the count is also the next unused index. Room grows from
    // 64 to 128 to 256; if it cannot grow, `take` evicts instead.
    if (used == _cellCount || (_byCode.full() && !_byCode.setCapacity(std::max(2 * used, firstRoom)))) {
        return nullptr;
    }
    Cell* const cell = mem::create<Cell>(_byCode.pool());
    if (cell) {
        cell->index = used;
    }
    return cell;
}

GlyphCache::Cell* GlyphCache::_evict() {
    Cell* const cell = _byUse.pop_front();
    if (cell) {
        _byCode.erase(_lowerBound(cell->code));
        ++_epoch;
    }
    return cell;
}

void GlyphCache::clear() {
    while (Cell* const cell = _byUse.pop_front()) {
        mem::destroy(_byCode.pool(), cell);
    }
    _byCode.clear();
    ++_epoch;
}

} // namespace vectorfont
