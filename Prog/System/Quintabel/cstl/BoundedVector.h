#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>
#include <utility>

namespace cstl::detail {

/// The vector behind `VectorFixArray` and `ArrayPooled`. `Derived` supplies `capacity()` and `data()`.
template <class Derived, class T>
class BoundedVector {
public:
    using value_type = T;

    uint32_t size() const { return _size; }
    bool empty() const { return _size == 0; }
    bool full() const { return _size == _derived().capacity(); }

    T* begin() { return _derived().data(); }
    T const* begin() const { return _derived().data(); }
    T* end() { return _derived().data() + _size; }
    T const* end() const { return _derived().data() + _size; }
    T& operator[](size_t index) { return _derived().data()[index]; }
    T const& operator[](size_t index) const { return _derived().data()[index]; }
    T& front() { return _derived().data()[0]; }
    T const& front() const { return _derived().data()[0]; }
    T& back() { return _derived().data()[_size - 1]; }
    T const& back() const { return _derived().data()[_size - 1]; }

    /// The new element, or null when the vector is full.
    template <class... Args>
    T* emplace_back(Args&&... args) {
        if (full()) {
            return nullptr;
        }
        T* const item = std::construct_at(end(), std::forward<Args>(args)...);
        ++_size;
        return item;
    }

    bool push_back(T const& value) { return emplace_back(value) != nullptr; }
    bool push_back(T&& value) { return emplace_back(std::move(value)) != nullptr; }
    void pop_back() { std::destroy_at(_derived().data() + --_size); }

    bool insert(T* position, T value) {
        if (!push_back(std::move(value))) {
            return false;
        }
        std::rotate(position, end() - 1, end());
        return true;
    }

    /// Keeps the order of the rest, and returns the position of the element that followed.
    T* erase(T* position) {
        std::move(position + 1, end(), position);
        pop_back();
        return position;
    }

    /// Fills the gap with the last element.
    void eraseUnordered(T* position) {
        if (position != &back()) {
            *position = std::move(back());
        }
        pop_back();
    }

    /// New elements are value-initialised. The size is cut to the capacity.
    void resize(uint32_t size) {
        while (_size > size) {
            pop_back();
        }
        while (_size < size && emplace_back()) {
        }
    }

    /// Keeps the storage.
    void clear() {
        while (!empty()) {
            pop_back();
        }
    }

protected:
    constexpr BoundedVector() = default;
    ~BoundedVector() = default;

    uint32_t _size = 0;

private:
    Derived& _derived() { return static_cast<Derived&>(*this); }
    Derived const& _derived() const { return static_cast<Derived const&>(*this); }
};

} // namespace cstl::detail
