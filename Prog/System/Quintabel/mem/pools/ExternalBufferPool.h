#pragma once

#include "mem/Pool.h"

#include <array>

namespace thread {
class CriticalSection;
}

namespace mem::pools {

/// Hands out parts of an address range that it never reads or writes, such as device memory: first fit, and
/// free neighbours merge. It cannot reallocate. Thread-safe when it is given a lock.
class ExternalBufferPool final : public Pool {
public:
    /// Every block, busy or free, takes one descriptor; the table, of at most 65535, comes from the default
    /// pool. `lock` may be null, and otherwise must outlive the pool.
    ExternalBufferPool(void* base, size_t size, size_t descriptorCount, thread::CriticalSection* lock,
                       char const* name);
    ~ExternalBufferPool() override;

    char const* className() const override { return "mem::pools::ExternalBufferPool"; }
    void* alloc(size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void* realloc(void*, size_t, size_t, void const*, unsigned) override { return nullptr; }

    /// Ignores an address that is not a busy block's.
    void free(void* block, void const* codeAddr, unsigned type) override;

private:
    using Index = uint16_t;
    struct Descriptor;

    static constexpr Index none = 0xFFFF;
    static constexpr size_t bucketCount = 2048;

    uintptr_t _endOf(Index block) const;
    Index& _bucketOf(uintptr_t address);

    /// Makes the part of the free `block` from `address` on a free block of its own; `none` without a
    /// descriptor.
    Index _split(Index block, uintptr_t address);
    void* _take(Index block, uintptr_t start, size_t size);
    void _listAfter(Index listed, Index block);
    void _unlist(Index block);

    /// Grows the free block `survivor` over the free block before it.
    void _absorb(Index survivor, Index predecessor);

    thread::CriticalSection* const _lock;
    uintptr_t const _end;
    size_t const _descriptorCount;
    Descriptor* const _descriptors;
    Index _firstSpare = none;
    Index _firstFree = none;

    /// Chains of the busy blocks, by a hash of their address.
    std::array<Index, bucketCount> _buckets;
};

} // namespace mem::pools
