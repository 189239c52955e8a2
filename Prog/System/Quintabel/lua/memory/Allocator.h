#pragma once

#include "mem/Pool.h"

#include <lua.hpp>

#include <memory>

namespace lua::memory {

/// The Lua heap: one pool of a fixed size for the interpreter's blocks and for the objects that scripts make.
///
/// The collector can't run inside a request for memory. So a part of the heap is held back, for a request
/// that fails while there is garbage: it gets that part, and the interpreter collects everything as soon as
/// it can.
class Allocator {
public:
    Allocator(Allocator const&) = delete;
    Allocator& operator=(Allocator const&) = delete;
    virtual ~Allocator();

    /// Empty when the heap could not be made.
    mem::PoolPtr const& pool() const { return _pool; }

    /// A state that lives in this heap, and must be closed before it goes. Null when the heap is too small.
    virtual lua_State* newState() = 0;

    /// After a request has failed: false when it is no use to try again.
    bool releaseReserve();

    /// After a collection: holds the reserve back again, and gives the number of bytes that are free besides.
    size_t renewReserve();

protected:
    Allocator(char const* name, size_t size);

    /// Makes the state, with `allocator.resize(block, oldSize, newSize)` to allocate, reallocate and free.
    template <class T>
    lua_State* _newState(T& allocator) {
        return _state = lua_newstate(&_resize<T>, &allocator);
    }

    /// What Lua's own objects need on both targets.
    static constexpr size_t blockAlignment = 8;

    mem::PoolPtr _pool;

private:
    template <class T>
    static void* _resize(void* allocator, void* block, size_t oldSize, size_t newSize) {
        T& self = *static_cast<T*>(allocator);
        void* const result = self.resize(block, oldSize, newSize);
        bool const isFailure = !result && newSize > 0;
        return isFailure && self.releaseReserve() ? self.resize(block, oldSize, newSize) : result;
    }

    /// The reserve is made of as few of these as the gaps in the heap allow. So it also keeps small blocks
    /// out of a large gap, which a long list or text will need.
    struct Piece {
        Piece* next;
    };

    static constexpr size_t minPieceSize = 16384;

    bool _freeReserve();

    lua_State* _state = nullptr;
    size_t const _reserveSize;
    Piece* _pieces = nullptr;
};

/// The debugging allocator when the command line has "-luamm" or "-luamemmonitor", otherwise the fast one.
/// Null when there is no memory for the heap.
std::unique_ptr<Allocator> createAllocator(size_t size);

} // namespace lua::memory
