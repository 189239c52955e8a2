/*
 * Keeps equal blocks on a stack whose links lie inside the free blocks and whose whole state is
 * one 64-bit head. Taking and returning a block each prepare a new head and swap it in atomically,
 * retrying when another thread was faster. Index, free count and tag change in that single step,
 * so they always match. Free blocks are poisoned, and an allocation opens only the bytes asked
 * for.
 */
#include "mem/pools/FixedSizePool.h"

#include "mem/Poison.h"
#include "trace/Profile.h"

#include <algorithm>
#include <bit>

namespace mem::pools {
namespace {

/// Leaves the head's tag 12 bits.
constexpr size_t maxBlockCount = (1 << 26) - 2;

uint32_t countBlocks(void* buffer, size_t size, std::byte const* blocks, size_t blockSize) {
    auto const skipped = static_cast<size_t>(blocks - static_cast<std::byte*>(buffer));
    // Alignment may skip the whole buffer, and the test keeps the subtraction from wrapping. With
    // 100 bytes, 4 skipped and blocks of 32, the result is 96 / 32 = 3.
    return static_cast<uint32_t>(size > skipped ? std::min((size - skipped) / blockSize, maxBlockCount) : 0);
}

/// Another thread may have taken the block and be writing to it. What is read then is rubbish, but the head
/// has changed too, so it is thrown away.
MEM_UNCHECKED uint32_t readLink(void* block) {
    return __atomic_load_n(static_cast<uint32_t*>(block), __ATOMIC_RELAXED);
}

MEM_UNCHECKED void writeLink(void* block, uint32_t next) {
    __atomic_store_n(static_cast<uint32_t*>(block), next, __ATOMIC_RELAXED);
}

} // namespace

FixedSizePool::FixedSizePool(void* buffer, size_t size, size_t blockSize, char const* name)
    : FixedSizePool(buffer, size, blockSize, naturalAlignment(roundedBlockSize(blockSize)), name) {}

FixedSizePool::FixedSizePool(void* buffer, size_t size, size_t blockSize, size_t alignment, char const* name)
    : Pool(name),
      _blockAlignment(std::max(alignment, sizeof(uint32_t))),
      _blockSize(paddedSize(roundedBlockSize(blockSize), _blockAlignment)),
      _divisor(_blockSize),
      _blocks(alignUp(static_cast<std::byte*>(buffer), _blockAlignment)),
      _blockCount(countBlocks(buffer, size, _blocks, _blockSize)),
      _indexBits(std::bit_width(_blockCount + 1)),
      _indexMask((1u << _indexBits) - 1),
      _head(uint64_t{_blockCount} << _indexBits) {
    tq::profile::onPoolCreated(getId(), 0, buffer, size, className(), getName());
    for (uint32_t index = 0; index < _blockCount; ++index) {
        // The link is written before the block is poisoned. The last block gets _blockCount, the
        // end mark that _pop tests for.
        writeLink(_blockAt(index), index + 1);
        poison(_blockAt(index), _blockSize);
    }
}

FixedSizePool::~FixedSizePool() {
    // The buffer belongs to the caller and outlives the pool, so it must be usable again.
    unpoison(_blocks, _blockCount * _blockSize);
    tq::profile::onPoolDestroyed(getId());
}

bool FixedSizePool::owns(void const* address) const {
    // An address below the buffer wraps to a huge offset, so one comparison checks both ends.
    return reinterpret_cast<uintptr_t>(address) - reinterpret_cast<uintptr_t>(_blocks) <
           _blockCount * _blockSize;
}

inline void* FixedSizePool::_pop(size_t usedBytes) {
    uint64_t const countUnit = uint64_t{1} << _indexBits;
    uint64_t const tagUnit = countUnit << _indexBits;
    uint64_t head = _head.load(std::memory_order_acquire);
    for (;;) {
        // The last free block links to the index one past the end.
        auto const index = static_cast<uint32_t>(head) & _indexMask;
        if (index == _blockCount) {
            return nullptr;
        }
        void* const block = _blockAt(index);
        uint32_t const next = readLink(block) & _indexMask;
        // Adjusts all three fields by plain arithmetic. With 7 index bits, going from block 5 to
        // block 9 adds 4, subtracts 128 for the count and adds 16384 for the tag. On failure
        // `head` is reloaded and the link is read again.
        if (_head.compare_exchange_weak(head, head - index + next - countUnit + tagUnit)) {
            // Only now does the block belong to this thread. Bytes beyond `usedBytes` stay
            // poisoned.
            unpoison(block, usedBytes);
            return block;
        }
    }
}

void* FixedSizePool::_popBlock() {
    return _pop(_blockSize);
}

void FixedSizePool::_pushBlock(void* block) {
    uint64_t const countUnit = uint64_t{1} << _indexBits;
    uint64_t const tagUnit = countUnit << _indexBits;
    uint32_t const index = _indexOf(block);
    // Must happen before the swap: afterwards another thread may already own the block, and
    // poisoning would hit its data.
    poison(block, _blockSize);

    uint64_t head = _head.load(std::memory_order_relaxed);
    uint32_t next = 0;
    do {
        next = static_cast<uint32_t>(head) & _indexMask;
        // Rewritten on each retry, because the link must name the head that the swap replaces.
        writeLink(block, next);
    } while (!_head.compare_exchange_weak(head, head - next + index + countUnit + tagUnit));
}

void* FixedSizePool::alloc(size_t size, size_t alignment, void const*, unsigned) {
    return fits(size, alignment) ? _pop(size) : nullptr;
}

// Never moves the block. It closes the whole block and reopens `size` bytes, which serves growing
// and shrinking alike; a size that does not fit leaves the block as it was.
void* FixedSizePool::realloc(void* block, size_t size, size_t alignment, void const*, unsigned) {
    if (!fits(size, alignment)) {
        return nullptr;
    }
    poison(block, _blockSize);
    unpoison(block, size);
    return block;
}

void FixedSizePool::free(void* block, void const*, unsigned) {
    _pushBlock(block);
}

} // namespace mem::pools
