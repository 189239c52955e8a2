#pragma once

#include "lua/memory/Allocator.h"

namespace lua::memory {

/// A slower Lua heap in which each of the interpreter's blocks is a request of its own to the pool, so that
/// "-memdebug" and "-memmonitor" see them all.
class DebugBufferAllocator final : public Allocator {
public:
    explicit DebugBufferAllocator(size_t size) : Allocator("lua-mem-DebugBufferAllocator", size) {}

    lua_State* newState() override { return _newState(*this); }

    void* resize(void* block, size_t, size_t newSize) {
        return _pool->reallocate(block, newSize, blockAlignment);
    }
};

} // namespace lua::memory
