#include "mem/pools/TrackingPool.h"

#include "mem/New.h"
#include "mem/Poison.h"
#include "ovs/Log.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace mem::pools {

struct TrackingPool::Cell {
    void* block = nullptr; ///< null while the cell is free
    void* hostBlock = nullptr;
    size_t size = 0;
    unsigned type = 0;
    Cell* nextFree = nullptr;
};

namespace {

constexpr char const* channel = "mem::pools::TrackingPool";

/// The word before a block holds its cell's address; before a foreign block it is the C library's own.
Unchecked<uintptr_t>& wordBefore(void* block) {
    return Unchecked<uintptr_t>::at(static_cast<std::byte*>(block) - sizeof(uintptr_t));
}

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

TrackingPool::TrackingPool(PoolPtr const& host, size_t capacity, char const* name)
    : WrappingPool(host, channel, name),
      _cells(createArray<Cell>(defaultPool(), capacity)),
      _capacity(_cells ? capacity : 0) {
    for (size_t index = _capacity; index > 0; --index) {
        _returnCell(&_cells[index - 1]);
    }
}

TrackingPool::~TrackingPool() {
    destroyArray(defaultPool(), _cells, _capacity);
}

void* TrackingPool::alloc(size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    size_t const offset = std::max(alignment, sizeof(uintptr_t));
    void* const hostBlock = host()->alloc(addSizes(offset, size), offset, codeAddr, type);
    if (!hostBlock) {
        return nullptr;
    }
    Cell* const cell = _takeCell();
    if (!cell) {
        OVS_LOG_CRITICAL(channel) << "No free cells left in TrackingPool(" << getName()
                                  << ") with capacity: " << _capacity;
        host()->free(hostBlock, codeAddr, type);
        return nullptr;
    }
    void* const block = static_cast<std::byte*>(hostBlock) + offset;
    *cell = {.block = block, .hostBlock = hostBlock, .size = size, .type = type & allocationTypeMask};
    wordBefore(block) = reinterpret_cast<uintptr_t>(cell);
    return block;
}

void* TrackingPool::realloc(void* block, size_t size, size_t alignment, void const* codeAddr, unsigned type) {
    Cell const* const cell = _cellOf(block);
    if (!cell) {
        OVS_LOG_WARNING(channel)
            << "Reallocation mismatch! Expected realloc(), but went through our pool for some weird reason!";
        return std::realloc(block, size);
    }
    checkType("Reallocation", cell->type, type);
    unsigned const ownType = keepingMark(cell->type, type);
    void* const moved = alloc(size, alignment, codeAddr, ownType);
    if (moved) {
        std::memcpy(moved, block, std::min(cell->size, size));
        free(block, codeAddr, ownType);
    }
    return moved;
}

void TrackingPool::free(void* block, void const* codeAddr, unsigned type) {
    Cell* const cell = _cellOf(block);
    if (!cell) {
        OVS_LOG_WARNING(channel) << "Deallocation mismatch! Expected free(), but got delete!";
        std::free(block);
        return;
    }
    checkType("Deallocation", cell->type, type);
    Cell const record = *cell;
    _returnCell(cell);
    host()->free(record.hostBlock, codeAddr, keepingMark(record.type, type));
}

TrackingPool::Cell* TrackingPool::_cellOf(void* block) const {
    uintptr_t const offset = wordBefore(block) - reinterpret_cast<uintptr_t>(_cells);
    size_t const index = offset / sizeof(Cell);
    bool const isCell = offset % sizeof(Cell) == 0 && index < _capacity;
    return isCell && _cells[index].block == block ? &_cells[index] : nullptr;
}

TrackingPool::Cell* TrackingPool::_takeCell() {
    thread::ScopedLock const lock(_lock);
    return _freeCells ? std::exchange(_freeCells, _freeCells->nextFree) : nullptr;
}

void TrackingPool::_returnCell(Cell* cell) {
    thread::ScopedLock const lock(_lock);
    *cell = {.nextFree = _freeCells};
    _freeCells = cell;
}

} // namespace mem::pools
