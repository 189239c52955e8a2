#pragma once

#include "mem/pools/FixedSizePool.h"

#include <memory>

namespace sound2 {

/// Room for `capacity` objects, inside this one. Any thread may create and destroy, without a lock. Running
/// full is a normal event for the sound system, so it is not logged.
template <class T, uint32_t capacity>
class FixedStore {
public:
    explicit FixedStore(char const* name)
        : _blocks(_storage, sizeof(_storage), sizeof(T), alignof(T), name) {}

    /// Null when the store is full.
    template <class... Args>
    T* create(Args&&... args) {
        void* const block = _blocks._popBlock();
        return block ? ::new (block) T(std::forward<Args>(args)...) : nullptr;
    }

    void destroy(T* object) {
        object->~T();
        _blocks._pushBlock(object);
    }

    uint32_t freeCount() const { return _blocks.getFreeCount(); }
    uint32_t indexOf(T const* object) const { return _blocks._indexOf(object); }
    T* at(uint32_t index) const { return static_cast<T*>(_blocks._blockAt(index)); }

private:
    static_assert(alignof(T) >= alignof(uint32_t));

    alignas(T) std::byte _storage[sizeof(T) * capacity];
    mem::pools::FixedSizePool _blocks;
};

} // namespace sound2
