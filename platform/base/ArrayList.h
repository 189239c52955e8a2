#pragma once

#include "platform/base/Object.h"

#include <memory>
#include <vector>

namespace Tizen::Base::Collection {

/// A list of objects of any class, which it owns.
class ArrayList {
public:
    explicit ArrayList(int capacity = 0) { _items.reserve(capacity); }

    void Add(std::unique_ptr<Object> item) { _items.push_back(std::move(item)); }

    int GetCount() const { return static_cast<int>(_items.size()); }
    /// Null when `index` is out of range or the item is no `T`.
    template <typename T = Object>
    T const* GetAt(int index) const {
        return index >= 0 && index < GetCount() ? dynamic_cast<T const*>(_items[index].get()) : nullptr;
    }

private:
    std::vector<std::unique_ptr<Object>> _items;
};

} // namespace Tizen::Base::Collection
