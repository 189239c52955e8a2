#pragma once

#include "mem/ExactDivisor.h"
#include "mem/Pool.h"
#include "mem/ext/smallobj/Chunk.h"

namespace mem::ext::smallobj {

/// The blocks of one size, in chunks that it takes from a pool as needed. It keeps at most one wholly free
/// chunk, so that a block allocated and freed in turn does not cost a chunk each time. Belongs to one thread.
class FixedAllocator {
public:
    static constexpr size_t minBlocksPerChunk = 8;
    static constexpr size_t maxBlocksPerChunk = 255;

    FixedAllocator() = default;
    FixedAllocator(FixedAllocator const&) = delete;
    FixedAllocator& operator=(FixedAllocator const&) = delete;
    ~FixedAllocator();

    /// Chunks come as close to `pageSize` as the limits on their block count allow.
    void initialize(size_t blockSize, size_t pageSize, PoolPtr const& pool, size_t alignment);

    /// Null when the pool has no room for another chunk.
    void* allocate() {
        if (_allocChunk->available == 0 && !_findRoom()) [[unlikely]] {
            return nullptr;
        }
        return _allocChunk->take(_blockSize);
    }

    /// False, with nothing changed, for a block that is not this allocator's.
    bool deallocate(void* block) {
        if (!_holds(*_deallocChunk, block) && !_findOwner(block)) [[unlikely]] {
            return false;
        }
        Chunk& chunk = *_deallocChunk;
        chunk.giveBack(block, static_cast<uint8_t>(_divisor.divide(chunk.offsetOf(block))), _blockSize);
        if (chunk.available == 1 || chunk.available == _blocksPerChunk) [[unlikely]] {
            _onChunkOpenedOrEmptied();
        }
        return true;
    }

    /// These give back the wholly free chunk and the chunk list's spare room; false when there is none.
    bool trimEmptyChunk();
    bool trimChunkList();

    size_t getBlocksPerChunk() const { return _blocksPerChunk; }
    size_t getChunkCount() const { return _chunkCount; }

private:
    bool _holds(Chunk const& chunk, void const* block) const { return chunk.offsetOf(block) < _chunkBytes; }

    /// Point the allocation hint at a chunk with a free block, and the deallocation hint at the block's
    /// chunk.
    bool _findRoom();
    bool _findOwner(void const* block);

    void _onChunkOpenedOrEmptied();
    bool _addChunk();
    void _removeChunk(Chunk* chunk);
    void _freeData(Chunk const& chunk);
    bool _setCapacity(size_t capacity);

    /// Stands in for a missing chunk, so that the fast paths need no test: it is full and holds nothing.
    static inline Chunk _noChunk{};

    Chunk* _allocChunk = &_noChunk;
    Chunk* _deallocChunk = &_noChunk;
    size_t _blockSize = 0;
    size_t _chunkBytes = 0;
    ExactDivisor _divisor;
    uint8_t _blocksPerChunk = 0;

    /// The chunk that became wholly free last; it may have been put to use since.
    Chunk* _emptyChunk = &_noChunk;

    /// Every chunk before this one is full.
    size_t _firstOpenChunk = 0;

    Chunk* _chunks = nullptr;
    size_t _chunkCount = 0;
    size_t _chunkCapacity = 0;
    size_t _alignment = 0;
    PoolPtr _pool;
};

} // namespace mem::ext::smallobj
