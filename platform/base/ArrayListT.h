/*
 * Keeps values in a vector and hands out pointers and iterators into it, which a later Add or
 * RemoveAll can invalidate.
 */
#pragma once

#include "platform/base/Result.h"

#include <vector>

namespace Tizen::Base::Collection {

/// A list of values.
template <typename T>
class ArrayListT {
public:
    ArrayListT() = default;
    ArrayListT(ArrayListT const&) = default;
    ArrayListT& operator=(ArrayListT const&) = default;
    // With the destructor and the copy operations declared, the class gets no move operations, so
    // moving a list copies its items.
    virtual ~ArrayListT() = default;

    void Add(T item) { _items.push_back(std::move(item)); }
    void RemoveAll() { _items.clear(); }

    int GetCount() const { return static_cast<int>(_items.size()); }
    /// Null when `index` is out of range.
    T const* GetAt(int index) const { return index >= 0 && index < GetCount() ? &_items[index] : nullptr; }

    auto begin() const { return _items.begin(); }
    auto end() const { return _items.end(); }

private:
    std::vector<T> _items;
};

} // namespace Tizen::Base::Collection
