#pragma once

#include "mem/New.h"

#include <span>

namespace mem {

/// Asks for elements that are left as they are. Pages that are never written then cost no memory.
inline constexpr struct Uninitialised {
} uninitialised;

/// Owns a number of elements in a pool, fixed when it is made. The elements never move, so they need not be
/// movable. It is empty when the pool could not supply them.
template <class T>
class PoolArray {
public:
    PoolArray() = default;

    /// Every element is constructed from `args`.
    template <class... Args>
    PoolArray(PoolPtr const& pool, size_t count, Args&&... args)
        : _pool(pool), _elements(allocateArray<T>(pool, count)), _size(_elements ? count : 0) {
        if constexpr (sizeof...(Args) > 0 || !std::is_same_v<T, std::byte>) {
            for (T& element : *this) {
                ::new (static_cast<void*>(&element)) T(args...);
            }
        }
    }

    PoolArray(PoolPtr const& pool, size_t count, Uninitialised) requires std::is_trivial_v<T>
        : _pool(pool), _elements(allocateArray<T>(pool, count)), _size(_elements ? count : 0) {}

    PoolArray(PoolArray&& other) noexcept { _swap(other); }

    PoolArray& operator=(PoolArray other) noexcept {
        _swap(other);
        return *this;
    }

    ~PoolArray() {
        if (_elements) {
            destroyArray(_pool, _elements, _size);
        }
    }

    size_t size() const { return _size; }
    bool empty() const { return _size == 0; }

    /// Plain bytes start out uninitialised; everything else is value-initialised, unless asked.
    T* data() const { return _elements; }
    T* begin() const { return _elements; }
    T* end() const { return _elements + _size; }
    T& operator[](size_t index) const { return _elements[index]; }
    std::span<T> span() const { return {_elements, _size}; }

private:
    void _swap(PoolArray& other) {
        std::swap(_pool, other._pool);
        std::swap(_elements, other._elements);
        std::swap(_size, other._size);
    }

    PoolPtr _pool;
    T* _elements = nullptr;
    size_t _size = 0;
};

} // namespace mem
