#pragma once

#include "cstl/RingDeque.h"

#include <limits>

namespace cstl {

/// A double-ended queue of at most `N` elements that lie inside the object. A full one drops what is pushed.
template <class T, uint32_t N, class Index = uint32_t>
class RingDequeFixed : public detail::RingDeque<RingDequeFixed<T, N, Index>, T, Index> {
    static_assert(N > 0 && N <= std::numeric_limits<Index>::max());

public:
    RingDequeFixed() {}
    ~RingDequeFixed() { this->clear(); }

    static constexpr Index capacity() { return N; }

private:
    friend detail::RingDeque<RingDequeFixed, T, Index>;

    T* _slots() { return _items; }

    // In a union, so that only the elements in use are constructed.
    union {
        T _items[N];
    };
};

} // namespace cstl
