/*
 * Runs a double-ended queue over a block of slots that the derived class holds. Element i lies i
 * slots after `_head`, wrapping at the end of the block; pushes construct an element in a free
 * slot and pops destroy it in place. The derived destructor must empty the ring, since this one
 * leaves the elements alone.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <utility>

namespace cstl::detail {

/// The ring behind `RingDequeFixed` and `RingDequePooled`. `Derived` supplies `capacity()` and `_slots()`.
template <class Derived, class T, class Index>
class RingDeque {
public:
    template <class Ring>
    struct Iterator {
        auto& operator*() const { return (*ring)[index]; }
        bool operator==(Iterator const&) const = default;

        Iterator& operator++() {
            ++index;
            return *this;
        }

        Ring* ring;
        size_t index;
    };

    RingDeque(RingDeque const&) = delete;
    RingDeque& operator=(RingDeque const&) = delete;

    Index size() const { return _size; }
    bool empty() const { return _size == 0; }
    // Also true at capacity 0, so a push into a pooled ring without storage stops here.
    bool full() const { return _size == _capacity(); }

    /// Element 0 is the front.
    T& operator[](size_t index) { return *_slot(index); }
    T const& operator[](size_t index) const { return *const_cast<RingDeque*>(this)->_slot(index); }
    T& front() { return (*this)[0]; }
    T const& front() const { return (*this)[0]; }
    T& back() { return (*this)[_size - 1]; }
    T const& back() const { return (*this)[_size - 1]; }

    Iterator<RingDeque> begin() { return {this, 0}; }
    Iterator<RingDeque> end() { return {this, _size}; }
    Iterator<RingDeque const> begin() const { return {this, 0}; }
    Iterator<RingDeque const> end() const { return {this, _size}; }

    /// The new element, or null when the ring is full.
    template <class... Args>
    T* emplace_back(Args&&... args) {
        if (full()) {
            return nullptr;
        }
        T* const item = std::construct_at(_slot(_size), std::forward<Args>(args)...);
        ++_size;
        return item;
    }

    /// False, with nothing stored, when the ring is full.
    bool push_back(T value) { return emplace_back(std::move(value)) != nullptr; }

    bool push_front(T value) {
        if (full()) {
            return false;
        }
        // Slot 0 steps back to the last one: with capacity 8, head 0 becomes 7.
        _head = static_cast<Index>((_head == 0 ? _capacity() : _head) - 1);
        std::construct_at(_slot(0), std::move(value));
        ++_size;
        return true;
    }

    // The ring must not be empty, or `_size` would wrap to a huge count.
    void pop_back() { std::destroy_at(_slot(--_size)); }

    void pop_front() {
        std::destroy_at(_slot(0));
        _head = static_cast<Index>(_wrap(size_t(_head) + 1));
        --_size;
    }

    void clear() {
        while (!empty()) {
            pop_back();
        }
        // `RingDequePooled::setCapacity` relies on this, as it places the kept elements from slot
        // 0 on.
        _head = 0;
    }

protected:
    RingDeque() = default;
    ~RingDeque() = default;

    Index _size = 0;
    Index _head = 0;

private:
    size_t _capacity() const { return static_cast<Derived const*>(this)->capacity(); }
    // One subtraction is enough, because head and index are each below the capacity: with capacity
    // 8, head 6 and index 3, slot 9 becomes 1.
    size_t _wrap(size_t slot) const { return slot < _capacity() ? slot : slot - _capacity(); }
    T* _slot(size_t index) { return static_cast<Derived*>(this)->_slots() + _wrap(_head + index); }
};

} // namespace cstl::detail
