#pragma once

#include "cstl/ArrayPooled.h"

#include <functional>

namespace cstl {

/// A binary heap in a pool, with a capacity that its owner sets. As with `std::priority_queue`, the top is
/// the greatest element under `Compare`; `std::greater<>` gives the least. A full queue drops what is pushed.
template <class T, class Compare = std::less<>>
class PriorityQueuePooled {
public:
    /// As `ArrayPooled::setCapacity`.
    bool setCapacity(uint32_t capacity, mem::PoolPtr const& pool = nullptr) {
        return _heap.setCapacity(capacity, pool);
    }

    uint32_t capacity() const { return _heap.capacity(); }
    uint32_t size() const { return _heap.size(); }
    bool empty() const { return _heap.empty(); }
    bool full() const { return _heap.full(); }
    T const& top() const { return _heap.front(); }

    /// In heap order.
    T const* begin() const { return _heap.begin(); }
    T const* end() const { return _heap.end(); }

    bool push(T value) {
        if (!_heap.push_back(std::move(value))) {
            return false;
        }
        std::push_heap(_heap.begin(), _heap.end(), Compare());
        return true;
    }

    void pop() {
        std::pop_heap(_heap.begin(), _heap.end(), Compare());
        _heap.pop_back();
    }

    void clear() { _heap.clear(); }

private:
    ArrayPooled<T> _heap;
};

} // namespace cstl
