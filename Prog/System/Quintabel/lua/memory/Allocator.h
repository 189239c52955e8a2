#pragma once

#include "mem/Pool.h"

#include <memory>

struct lua_State;

namespace lua::memory {

/// The Lua heap: one pool of a fixed size for the interpreter's blocks and for the objects that scripts make.
class Allocator {
public:
    virtual ~Allocator() = default;

    /// Empty when the heap could not be made.
    mem::PoolPtr const& pool() const { return _pool; }

    /// A state that lives in this heap, and must be closed before it goes. Null when the heap is too small.
    virtual lua_State* newState() = 0;

protected:
    Allocator(char const* name, size_t size);

    /// What Lua's own objects need on both targets.
    static constexpr size_t blockAlignment = 8;

    mem::PoolPtr _pool;
};

/// The debugging allocator when the command line has "-luamm" or "-luamemmonitor", otherwise the fast one.
/// Null when there is no memory for the heap.
std::unique_ptr<Allocator> createAllocator(size_t size);

} // namespace lua::memory
