#pragma once

#include "cstl/BoundedVector.h"
#include "mem/New.h"

namespace cstl {

/// A vector in a pool, whose capacity changes only when its owner says so. A full one drops what is added.
template <class T>
class ArrayPooled : public detail::BoundedVector<ArrayPooled<T>, T> {
public:
    /// Uses the default pool until `setCapacity` names another.
    constexpr ArrayPooled() = default;
    explicit ArrayPooled(mem::PoolPtr const& pool) : _pool(pool) {}
    ArrayPooled(ArrayPooled&& other) noexcept { swap(other); }
    ~ArrayPooled() { setCapacity(0); }

    ArrayPooled& operator=(ArrayPooled&& other) noexcept {
        swap(other);
        return *this;
    }

    /// Reallocates to exactly `capacity` elements, keeping those that fit, and moves to `pool` when one is
    /// given. Asking for the current capacity changes nothing, not even the pool; so does running out of
    /// memory, which answers false.
    bool setCapacity(uint32_t capacity, mem::PoolPtr const& pool = nullptr) {
        if (capacity == _capacity) {
            return true;
        }
        mem::PoolPtr newPool = pool ? pool : this->pool();
        T* const data = capacity != 0 ? mem::allocateArray<T>(newPool, capacity) : nullptr;
        if (capacity != 0 && !data) {
            return false;
        }
        uint32_t const kept = std::min(this->_size, capacity);
        if (data) {
            std::uninitialized_move_n(_data, kept, data);
        }
        mem::destroyArray(_pool, _data, this->_size);
        this->_size = kept;
        _capacity = capacity;
        _data = data;
        _pool = std::move(newPool);
        return true;
    }

    mem::PoolPtr const& pool() const { return _pool ? _pool : mem::defaultPool(); }
    uint32_t capacity() const { return _capacity; }
    T* data() { return _data; }
    T const* data() const { return _data; }

    /// Doubles the capacity when the array is full. False only when memory has run out.
    bool pushGrowing(T value) {
        if (this->full()) {
            setCapacity(std::max(_capacity, std::max(2 * _capacity, firstCapacity)));
        }
        return this->push_back(std::move(value));
    }

    void swap(ArrayPooled& other) noexcept {
        std::swap(this->_size, other._size);
        std::swap(_capacity, other._capacity);
        std::swap(_data, other._data);
        std::swap(_pool, other._pool);
    }

private:
    static constexpr uint32_t firstCapacity = 4;

    uint32_t _capacity = 0;
    T* _data = nullptr;
    mem::PoolPtr _pool;
};

template <class T>
using VectorFixNew = ArrayPooled<T>;

} // namespace cstl
