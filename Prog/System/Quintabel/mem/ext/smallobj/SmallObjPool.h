#pragma once

#include "mem/ext/smallobj/SmallObjAllocator.h"
#include "mem/pools/WrappingPool.h"

namespace mem::ext::smallobj {

/// A pool for very many small, short-lived blocks, such as the script interpreter's. Belongs to one thread.
///
/// Every block has the pool's alignment, whatever the request says, so objects that hold pointers need a pool
/// aligned for pointers. It cannot reallocate, and freeSized is far faster than the ordinary free.
class SmallObjPool final : public pools::WrappingPool {
public:
    SmallObjPool(PoolPtr const& host, size_t pageSize, size_t maxObjectSize, size_t alignment)
        : WrappingPool(host, "mem::ext::smallobj::SmallObjPool", "lua-SmallObjPool"),
          _allocator(host, pageSize, maxObjectSize, alignment) {}

    void* alloc(size_t size, size_t, void const*, unsigned) override { return _allocator.allocate(size); }
    void* realloc(void*, size_t, size_t, void const*, unsigned) override { return nullptr; }
    void free(void* block, void const*, unsigned) override { _allocator.deallocate(block); }

    /// The counterpart of `alloc`; `size` is that of the request.
    void freeSized(void* block, size_t size) { _allocator.deallocate(block, size); }

private:
    SmallObjAllocator _allocator;
};

} // namespace mem::ext::smallobj
