#pragma once

#include "cstl/ExclusiveBidirectionalList.h"

namespace cstl {

/// An intrusive list that may be changed in any way while it is being walked, also by nested walks: every
/// item that is still in the list when its turn comes is visited exactly once. So are items appended on the
/// way, unless the walk is over because the last item has left the list during its own turn.
///
///     for (Observer& observer : _observers) {
///         observer.onChange(); // may erase or destroy any observer, or the list itself
///     }
///
/// Elements derive publicly from `Item` and leave the list when they are destroyed. `Owner` only tells apart
/// the several lists that one object can be in. The list owns nothing, allocates nothing and belongs to one
/// thread at a time.
template <class T, class Owner = T>
class SafeExclusiveBDList {
public:
    class Item : public ExclusiveBidirectionalList<Item>::Item {
    public:
        constexpr Item() = default;
        Item(Item const&) : Item() {}
        Item& operator=(Item const&) { return *this; }
        ~Item() { unlink(); }

        bool isLinked() const { return _list != nullptr; }

        void unlink() {
            if (_list) {
                _list->_erase(*this);
            }
        }

    private:
        friend SafeExclusiveBDList;

        SafeExclusiveBDList* _list = nullptr;
    };

    /// The list knows its iterators by address, so they are neither copied nor moved.
    class Iterator : public ExclusiveBidirectionalList<Iterator>::Item {
    public:
        explicit Iterator(SafeExclusiveBDList const& list) : _list(&list), _current(list._items.first()) {
            list._iterators.push_back(*this);
        }

        Iterator(Iterator const&) = delete;
        Iterator& operator=(Iterator const&) = delete;

        ~Iterator() {
            if (_list) {
                _list->_iterators.erase(*this);
            }
        }

        T& operator*() const { return *static_cast<T*>(_current); }
        T* operator->() const { return static_cast<T*>(_current); }
        bool operator==(std::default_sentinel_t) const { return _current == nullptr; }

        Iterator& operator++() {
            if (!_hasStepped && _current) {
                _current = Items::next(*_current);
            }
            _hasStepped = false;
            return *this;
        }

    private:
        friend SafeExclusiveBDList;

        SafeExclusiveBDList const* _list;
        typename SafeExclusiveBDList::Item* _current;
        /// The item under the iterator was erased, which took the next step in advance.
        bool _hasStepped = false;
    };

    constexpr SafeExclusiveBDList() = default;
    SafeExclusiveBDList(SafeExclusiveBDList const&) = delete;
    SafeExclusiveBDList& operator=(SafeExclusiveBDList const&) = delete;

    ~SafeExclusiveBDList() {
        clear();
        while (Iterator* const iterator = _iterators.pop_front()) {
            iterator->_list = nullptr;
        }
    }

    uint32_t size() const { return _items.size(); }
    bool empty() const { return _items.empty(); }
    bool contains(T const& item) const { return static_cast<Item const&>(item)._list == this; }

    /// Null at the ends of the list, and for an empty one.
    T* first() const { return static_cast<T*>(_items.first()); }
    T* last() const { return static_cast<T*>(_items.last()); }
    static T* next(T const& item) { return static_cast<T*>(Items::next(item)); }
    static T* previous(T const& item) { return static_cast<T*>(Items::previous(item)); }

    Iterator begin() const { return Iterator(*this); }
    std::default_sentinel_t end() const { return {}; }

    void push_back(T& item) { insertBefore(nullptr, item); }
    void push_front(T& item) { insertBefore(first(), item); }

    /// A null `position` stands for the end. An item that is linked already leaves its old place first.
    void insertBefore(T* position, T& item) {
        if (position == &item) {
            return;
        }
        Item& links = item;
        links.unlink();
        _items.insertBefore(position, links);
        links._list = this;
    }

    /// An item that is not in this list is left alone.
    void erase(T& item) {
        if (contains(item)) {
            _erase(item);
        }
    }

    /// Unlinks and returns the first item, or null.
    T* pop_front() {
        T* const item = first();
        if (item) {
            _erase(*item);
        }
        return item;
    }

    void clear() {
        while (Item* const item = _items.first()) {
            _erase(*item);
        }
    }

private:
    using Items = ExclusiveBidirectionalList<Item>;

    void _erase(Item& item) {
        Item* const following = _items.erase(item);
        item._list = nullptr;
        for (Iterator& iterator : _iterators) {
            if (iterator._current == &item) {
                iterator._current = following;
                iterator._hasStepped = true;
            }
        }
    }

    Items _items;
    mutable ExclusiveBidirectionalList<Iterator> _iterators;
};

} // namespace cstl
