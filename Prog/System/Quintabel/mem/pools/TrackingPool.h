#pragma once

#include "mem/pools/WrappingPool.h"
#include "thread/CriticalSection.h"

namespace mem::pools {

/// Records each block in a table, and so notices frees of the wrong type and of blocks from the C library's
/// `malloc`. Both are logged and then carried out properly. As thread-safe as its host.
class TrackingPool final : public WrappingPool {
public:
    /// `capacity` is the most blocks that can be live at once. The table comes from the default pool.
    TrackingPool(PoolPtr const& host, size_t capacity, char const* name);
    ~TrackingPool() override;

    void* alloc(size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void* realloc(void* block, size_t size, size_t alignment, void const* codeAddr, unsigned type) override;
    void free(void* block, void const* codeAddr, unsigned type) override;

private:
    struct Cell;

    /// Null for a block that is not this pool's.
    Cell* _cellOf(void* block) const;
    Cell* _takeCell();
    void _returnCell(Cell* cell);

    Cell* const _cells;
    size_t const _capacity;
    thread::CriticalSection _lock;
    Cell* _freeCells = nullptr;
};

} // namespace mem::pools
