/*
 * Keeps a record of each live block in a fixed array of cells, each of them either on the free
 * list or in one hash chain. An allocation takes memory from the host and then a cell; realloc and
 * free look the address up first, and hand one without a record to the C library. The table is
 * used under the lock, the host and the log outside it.
 */
#include "mem/pools/TrackingPool.h"

#include "mem/New.h"
#include "ovs/Log.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace mem::pools {

/// The cells form a hash table by block address, so that a foreign block is known without reading around it.
struct TrackingPool::Cell {
    Record record;
    Cell* next = nullptr;   ///< in its hash chain, or among the free cells
    Cell* bucket = nullptr; ///< the chain of the addresses that hash to this cell's index
};

namespace {

constexpr char const* channel = "mem::pools::TrackingPool";

void checkType(char const* operation, unsigned expected, unsigned given) {
    if ((given & allocationTypeMask) != expected) {
        OVS_LOG_WARNING(channel) << operation << " mismatch! Expected allocation type [" << expected
                                 << "], but got [" << (given & allocationTypeMask) << "]!";
    }
}

/// `stored` with the monitors' mark of the current request.
unsigned keepingMark(unsigned stored, unsigned given) {
    return stored | (given & alreadyReportedMark);
}

} // namespace

// If the table can't be made the capacity becomes 0: the pool still exists, but its allocations
// return null.
TrackingPool::TrackingPool(PoolPtr const& host, size_t capacity, char const* name)
    : WrappingPool(host, channel, name),
      _cells(createArray<Cell>(defaultPool(), capacity)),
      _capacity(_cells ? capacity : 0) {
    for (size_t index = 0; index < _capacity; ++index) {
        _cells[index].next = std::exchange(_freeCells, &_cells[index]);
    }
}

TrackingPool::~TrackingPool() {
    destroyArray(defaultPool(), _cells, _capacity);
}

void* TrackingPool::alloc(size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    void* const block = host()->alloc(size, alignment, codeAddr, type);
    if (block && !_remember({block, size, type & allocationTypeMask})) {
        OVS_LOG_CRITICAL(channel) << "No free cells left in TrackingPool(" << getName()
                                  << ") with capacity: " << _capacity;
        // Without a record a later free would take this block for one of malloc's, so it goes
        // straight back to the host.
        host()->free(block, codeAddr, type);
        return nullptr;
    }
    return block;
}

void* TrackingPool::realloc(void* block, size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    std::optional<Record> const record = _find(block);
    if (!record) {
        OVS_LOG_WARNING(channel)
            << "Reallocation mismatch! Expected realloc(), but went through our pool for some weird reason!";
        return std::realloc(block, size);
    }
    checkType("Reallocation", record->type, type);
    unsigned const ownType = keepingMark(record->type, type);
    // Both blocks are live for a moment, which takes a second cell: in a full table even shrinking
    // fails. On failure the old block stays valid and recorded.
    void* const moved = alloc(size, alignment, codeAddr, ownType);
    if (moved) {
        // Growing 16 bytes to 64 copies 16, and so does shrinking 64 to 16.
        std::memcpy(moved, block, std::min(record->size, size));
        free(block, codeAddr, ownType);
    }
    return moved;
}

void TrackingPool::free(void* block, void const* codeAddr, unsigned type) {
    // The record must go before the host gets the block back, since another thread may be given
    // the same address at once and record it anew.
    std::optional<Record> const record = _forget(block);
    if (!record) {
        OVS_LOG_WARNING(channel) << "Deallocation mismatch! Expected free(), but got delete!";
        std::free(block);
        return;
    }
    checkType("Deallocation", record->type, type);
    host()->free(block, codeAddr, keepingMark(record->type, type));
}

TrackingPool::Cell** TrackingPool::_linkTo(void const* block) {
    // Without cells the free list is empty for good, so its head serves as the link that holds
    // null.
    if (_capacity == 0) {
        return &_freeCells;
    }
    // Addresses share their low bits, which Knuth's multiplicative hash makes up for.
    uint32_t const hash = static_cast<uint32_t>(reinterpret_cast<uintptr_t>(block)) * 2654435761u;
    // The upper half of the product scales the hash to an index below the capacity: hash 2^31 with
    // 1000 cells gives 500.
    Cell** link = &_cells[(uint64_t{hash} * _capacity) >> 32].bucket;
    while (*link && (*link)->record.block != block) {
        link = &(*link)->next;
    }
    return link;
}

bool TrackingPool::_remember(Record const& record) {
    thread::ScopedLock const lock(_lock);
    Cell* const cell = _freeCells;
    if (!cell) {
        return false;
    }
    _freeCells = std::exchange(cell->next, nullptr);
    cell->record = record;
    *_linkTo(record.block) = cell;
    return true;
}

std::optional<TrackingPool::Record> TrackingPool::_find(void const* block) {
    thread::ScopedLock const lock(_lock);
    Cell const* const cell = *_linkTo(block);
    // A copy, because another thread may reuse the cell once the lock is released.
    return cell ? std::optional(cell->record) : std::nullopt;
}

std::optional<TrackingPool::Record> TrackingPool::_forget(void const* block) {
    thread::ScopedLock const lock(_lock);
    Cell** const link = _linkTo(block);
    Cell* const cell = *link;
    if (!cell) {
        return std::nullopt;
    }
    *link = cell->next;
    cell->next = std::exchange(_freeCells, cell);
    return cell->record;
}

} // namespace mem::pools
