/*
 * Manages blocks of one size in a growing list of chunks, steered by three pointers into that
 * list: the chunk to allocate from, the chunk that last took a block back, and the chunk last seen
 * wholly free. The inline fast paths call in here only when the chunk they point at cannot serve.
 * `_setCapacity` moves the list and `_removeChunk` compacts it, so both redirect the three
 * pointers, and a chunk address held across either call may be stale.
 */
#include "mem/ext/smallobj/FixedAllocator.h"

#include "mem/New.h"

#include <algorithm>
#include <span>

namespace mem::ext::smallobj {
namespace {

constexpr size_t firstChunkCapacity = 8;

} // namespace

FixedAllocator::~FixedAllocator() {
    for (Chunk const& chunk : std::span(_chunks, _chunkCount)) {
        _freeData(chunk);
    }
    freeArray(_pool, _chunks);
}

void FixedAllocator::initialize(size_t blockSize, size_t pageSize, PoolPtr const& pool, size_t alignment) {
    _blockSize = blockSize;
    _divisor = ExactDivisor(blockSize);
    // With a page size of 4096, blocks of 8 bytes get 255 per chunk (512 is cut down), and blocks
    // of 1024 bytes get 8 (4 is raised), which makes that chunk 8192 bytes. The upper limit also
    // lets the count fit in a byte.
    _blocksPerChunk =
        static_cast<uint8_t>(std::clamp(pageSize / blockSize, minBlocksPerChunk, maxBlocksPerChunk));
    _chunkBytes = _blocksPerChunk * blockSize;
    _alignment = alignment;
    _pool = pool;
}

bool FixedAllocator::trimEmptyChunk() {
    if (_emptyChunk->available != _blocksPerChunk) {
        return false;
    }
    _removeChunk(_emptyChunk);
    return true;
}

bool FixedAllocator::trimChunkList() {
    return _chunkCount < _chunkCapacity && _setCapacity(_chunkCount);
}

bool FixedAllocator::_findRoom() {
    if (_emptyChunk->available == _blocksPerChunk) {
        _allocChunk = _emptyChunk;
        return true;
    }
    while (_firstOpenChunk < _chunkCount && _chunks[_firstOpenChunk].available == 0) {
        ++_firstOpenChunk;
    }
    if (_firstOpenChunk == _chunkCount && !_addChunk()) {
        return false;
    }
    _allocChunk = &_chunks[_firstOpenChunk];
    return true;
}

bool FixedAllocator::_findOwner(void const* block) {
    // Blocks that are freed together were mostly allocated together, so the search spreads from the last
    // owner.
    size_t const start = _deallocChunk == &_noChunk ? 0 : static_cast<size_t>(_deallocChunk - _chunks);
    // With the last owner at index 2 of 4 chunks, the order is 1, 2, 0, 3.
    for (size_t down = start, up = start; down > 0 || up < _chunkCount; ++up) {
        if (down > 0 && _holds(_chunks[--down], block)) {
            _deallocChunk = &_chunks[down];
            return true;
        }
        if (up < _chunkCount && _holds(_chunks[up], block)) {
            _deallocChunk = &_chunks[up];
            return true;
        }
    }
    return false;
}

void FixedAllocator::_onChunkOpenedOrEmptied() {
    _firstOpenChunk = std::min(_firstOpenChunk, static_cast<size_t>(_deallocChunk - _chunks));
    if (_deallocChunk->available == _blocksPerChunk && _deallocChunk != _emptyChunk) {
        // Removing the older free chunk moves the last chunk into its slot, and that may be the
        // one just emptied. `_removeChunk` then redirects `_deallocChunk`, so it must be read
        // again after this call.
        trimEmptyChunk();
        _emptyChunk = _deallocChunk;
    }
}

bool FixedAllocator::_addChunk() {
    if (_chunkCount == _chunkCapacity &&
        !_setCapacity(_chunkCapacity ? 2 * _chunkCapacity : firstChunkCapacity)) {
        return false;
    }
    void* const data = _pool->allocate(_chunkBytes, _alignment);
    if (!data) {
        return false;
    }
    _chunks[_chunkCount].init(static_cast<std::byte*>(data), _blockSize, _blocksPerChunk);
    // `_findRoom` gets this far only when no chunk is wholly free, so overwriting the pointer
    // loses track of none.
    _emptyChunk = &_chunks[_chunkCount++];
    return true;
}

void FixedAllocator::_removeChunk(Chunk* chunk) {
    _freeData(*chunk);
    Chunk* const last = &_chunks[--_chunkCount];
    *chunk = *last;
    // The chunk moved into the gap may have free blocks, so the search for room must not start
    // behind it.
    _firstOpenChunk = std::min(_firstOpenChunk, static_cast<size_t>(chunk - _chunks));
    for (Chunk** hint : {&_allocChunk, &_deallocChunk, &_emptyChunk}) {
        if (*hint == chunk) {
            *hint = &_noChunk;
        } else if (*hint == last) {
            *hint = chunk;
        }
    }
}

void FixedAllocator::_freeData(Chunk const& chunk) {
    unpoison(chunk.data, _chunkBytes);
    _pool->deallocate(chunk.data);
}

bool FixedAllocator::_setCapacity(size_t capacity) {
    Chunk* const chunks = allocateArray<Chunk>(_pool, capacity);
    // Trimming an empty list asks for capacity 0, where null is no failure.
    if (!chunks && capacity > 0) {
        return false;
    }
    std::copy_n(_chunks, _chunkCount, chunks);
    // Each pointer keeps its index in the new array. This needs the old `_chunks`, so it comes
    // before the exchange.
    for (Chunk** hint : {&_allocChunk, &_deallocChunk, &_emptyChunk}) {
        if (*hint != &_noChunk) {
            *hint = chunks + (*hint - _chunks);
        }
    }
    freeArray(_pool, std::exchange(_chunks, chunks));
    _chunkCapacity = capacity;
    return true;
}

} // namespace mem::ext::smallobj
