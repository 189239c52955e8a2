#pragma once

#include "cstl/RingDeque.h"
#include "mem/New.h"

#include <algorithm>

namespace cstl {

/// A double-ended queue in a pool, with a capacity that its owner sets. A full one drops what is pushed.
template <class T, class Index = uint32_t>
class RingDequePooled : public detail::RingDeque<RingDequePooled<T, Index>, T, Index> {
public:
    constexpr RingDequePooled() = default;
    ~RingDequePooled() { setCapacity(0); }

    Index capacity() const { return _capacity; }

    /// As `ArrayPooled::setCapacity`. The elements nearest the front are the ones that stay.
    bool setCapacity(Index capacity, mem::PoolPtr const& pool = nullptr) {
        if (capacity == _capacity) {
            return true;
        }
        mem::PoolPtr newPool = pool ? pool : _pool ? _pool : mem::defaultPool();
        T* const data = capacity != 0 ? mem::allocateArray<T>(newPool, capacity) : nullptr;
        if (capacity != 0 && !data) {
            return false;
        }
        Index const kept = std::min(this->size(), capacity);
        for (Index i = 0; i < kept; ++i) {
            std::construct_at(data + i, std::move((*this)[i]));
        }
        this->clear();
        mem::freeArray(_pool, _data);
        this->_size = kept;
        _capacity = capacity;
        _data = data;
        _pool = std::move(newPool);
        return true;
    }

private:
    friend detail::RingDeque<RingDequePooled, T, Index>;

    T* _slots() { return _data; }

    T* _data = nullptr;
    Index _capacity = 0;
    mem::PoolPtr _pool;
};

} // namespace cstl
