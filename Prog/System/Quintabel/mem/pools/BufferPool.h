#pragma once

#include "mem/Pool.h"

namespace thread {
class CriticalSection;
}

namespace mem::pools {

/// Blocks of any size inside one buffer: first fit, most recently freed first, and free neighbours merge.
/// Each block costs a 16-byte header. Thread-safe when it is given a lock.
class BufferPool final : public Pool {
public:
    static constexpr size_t minimumSize() { return 80; }

    /// `size` is at least the minimum; no more than 4 GB of it are used. The buffer and `lock`, which may be
    /// null, must outlive the pool.
    BufferPool(void* buffer, size_t size, thread::CriticalSection* lock, char const* name);
    ~BufferPool() override;

    char const* className() const override { return "mem::pools::BufferPool"; }
    void* alloc(size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void* realloc(void* block, size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void free(void* block, void const* codeAddr, unsigned type) override;

    /// These walk the blocks. Headers and padding count as neither used nor free.
    size_t getUsedSize() const;
    size_t getFreeSize() const;
    size_t getTotalSize() const;

private:
    /// Headers link to each other by their distance from the buffer's start, which keeps them small.
    using Offset = uint32_t;
    struct Header;

    Header& _at(Offset block) const;
    Offset _offsetOf(void const* address) const;
    bool _isFree(Offset block) const;

    void _chain(Offset before, Offset after);
    void _listAfter(Offset listed, Offset block);

    /// Takes a block off the free list and returns its predecessor there.
    Offset _unlist(Offset block);

    /// Cuts a busy block at `user` out of the free `block`.
    void _carve(Offset block, Offset user, size_t size);

    /// Gives the room between the used part of `busy` and `limit` to a free block, when there is enough for
    /// one.
    void _endBusyBlock(Offset busy, Offset limit, Offset listPlace);
    bool _resizeInPlace(Offset block, size_t size);

    thread::CriticalSection* const _lock;
    std::byte* const _base;
    Offset const _endBlock;
};

} // namespace mem::pools
