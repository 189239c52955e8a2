#pragma once

#include "lua/memory/Allocator.h"
#include "mem/ext/smallobj/SmallObjPool.h"

#include <optional>

namespace lua::memory {

/// The usual Lua heap. The interpreter's blocks, most of them small, go through a small-object pool.
class BufferAllocator final : public Allocator {
public:
    explicit BufferAllocator(size_t size);

    lua_State* newState() override { return _newState(*this); }

    void* resize(void* block, size_t oldSize, size_t newSize);

private:
    void* _allocate(size_t size);
    void _free(void* block, size_t size);

    /// The buffer below whatever wrappers the command line has asked for.
    mem::PoolPtr _buffer;
    std::optional<mem::ext::smallobj::SmallObjPool> _smallObjects;
};

} // namespace lua::memory
