/*
 * Creates a Lua state whose allocation callback passes each request on to the pool and ignores the
 * old size.
 */
#include "lua/memory/DebugBufferAllocator.h"

#include <lua.hpp>

namespace lua::memory {

lua_State* DebugBufferAllocator::newState() {
    auto const reallocate = [](void* pool, void* block, size_t, size_t size) {
        return static_cast<mem::Pool*>(pool)->reallocate(block, size, blockAlignment);
    };
    return lua_newstate(reallocate, _pool.get());
}

} // namespace lua::memory
