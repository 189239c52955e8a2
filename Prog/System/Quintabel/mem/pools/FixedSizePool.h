#pragma once

#include "mem/Align.h"
#include "mem/ExactDivisor.h"
#include "mem/Pool.h"

namespace mem::pools {

/// Equal blocks in one buffer, on a lock-free stack: any number of threads may allocate and free at once.
/// The buffer must outlive the pool. One too small for a single block gives a pool that is always exhausted.
class FixedSizePool final : public Pool {
public:
    /// Blocks are aligned to the largest power of two that divides their rounded size.
    FixedSizePool(void* buffer, size_t size, size_t blockSize, char const* name);

    /// Blocks are aligned to `alignment`, at least 4, and their size is rounded up to a multiple of it.
    FixedSizePool(void* buffer, size_t size, size_t blockSize, size_t alignment, char const* name);
    ~FixedSizePool() override;

    /// A free block holds a 32-bit link, so sizes are multiples of 4.
    static constexpr size_t roundedBlockSize(size_t size) {
        return paddedSize(size ? size : 1, sizeof(uint32_t));
    }

    char const* className() const override { return "mem::pools::FixedSizePool2"; }
    void* alloc(size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void* realloc(void* block, size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void free(void* block, void const* codeAddr, unsigned type) override;

    size_t getBlockSize() const { return _blockSize; }
    size_t getBlockAlignment() const { return _blockAlignment; }
    uint32_t getBlockCount() const { return _blockCount; }
    uint32_t getFreeCount() const { return static_cast<uint32_t>((_head >> _indexBits) & _indexMask); }

    bool fits(size_t size, size_t alignment) const {
        return size <= _blockSize && alignment <= _blockAlignment;
    }
    bool owns(void const* address) const;

    /// Whole blocks without the log's warning, for queues that pass values by index. Null when none is free.
    void* _popBlock();
    void _pushBlock(void* block);

    uint32_t _indexOf(void const* block) const {
        return static_cast<uint32_t>(_divisor.divide(static_cast<std::byte const*>(block) - _blocks));
    }

    void* _blockAt(uint32_t index) const { return _blocks + index * _blockSize; }

private:
    void* _pop(size_t usedBytes);

    size_t const _blockAlignment;
    size_t const _blockSize;
    ExactDivisor const _divisor;
    std::byte* const _blocks;
    uint32_t const _blockCount;
    unsigned const _indexBits;
    uint32_t const _indexMask;

    /// From the low end: the first free block's index, the free count (both `_indexBits` wide) and a tag. The
    /// tag changes with every operation, so a thread notices when the same block has left and come back
    /// meanwhile.
    std::atomic<uint64_t> _head;
};

} // namespace mem::pools
