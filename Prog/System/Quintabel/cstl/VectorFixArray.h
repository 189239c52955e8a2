#pragma once

#include "cstl/BoundedVector.h"

namespace cstl {

/// A vector of at most `N` elements that lie inside the object. It never allocates; a full one drops what is
/// added.
template <class T, uint32_t N>
class VectorFixArray : public detail::BoundedVector<VectorFixArray<T, N>, T> {
public:
    VectorFixArray() {}
    VectorFixArray(VectorFixArray const& other) : VectorFixArray() { *this = other; }
    ~VectorFixArray() { this->clear(); }

    VectorFixArray& operator=(VectorFixArray const& other) {
        if (this != &other) {
            this->clear();
            std::uninitialized_copy(other.begin(), other.end(), _items);
            this->_size = other._size;
        }
        return *this;
    }

    static constexpr uint32_t capacity() { return N; }
    T* data() { return _items; }
    T const* data() const { return _items; }

private:
    // In a union, so that only the elements in use are constructed.
    union {
        T _items[N];
    };
};

} // namespace cstl
