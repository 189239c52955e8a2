#pragma once

#include "mem/pools/WrappingPool.h"
#include "thread/CriticalSection.h"

#include <optional>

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
    struct Record {
        void const* block = nullptr;
        size_t size = 0;
        unsigned type = 0;
    };
    struct Cell;

    /// The link that points to the block's cell; for a block that is not this pool's, one that holds null.
    Cell** _linkTo(void const* block);

    /// False when the table is full.
    bool _remember(Record const& record);
    std::optional<Record> _find(void const* block);
    std::optional<Record> _forget(void const* block);

    Cell* const _cells;
    size_t const _capacity;
    thread::CriticalSection _lock;
    Cell* _freeCells = nullptr;
};

} // namespace mem::pools
