#pragma once

#include "cstl/ImageLayout.h"
#include "cstl/LinkChain.h"
#include "cstl/TypeId.h"

#include <iterator>

namespace cstl {

/// An intrusive doubly linked list of objects that derive publicly from its `Item`. `Owner` only tells apart
/// the several lists that one object can be in. The list owns nothing, allocates nothing and may lie in a
/// data image.
///
/// A walk must not erase the item it stands on, except through `erase`'s result. Where the code that a walk
/// calls may change the list, use `SafeExclusiveBDList`.
template <class T, class Owner = T>
class ExclusiveBidirectionalList {
public:
    class Item {
    public:
        DECLARE_TYPE_ID(Item, rtti::templateId("cstl::ExclusiveBidirectionalList::Item", rtti::typeId<T>,
                                               rtti::typeId<Owner>));

        constexpr Item() : _next(nullptr), _previous(nullptr) {}

        /// A copy is in no list, and an assignment leaves its target where it is.
        Item(Item const&) : Item() {}
        Item& operator=(Item const&) { return *this; }

        template <ImageInput Input>
        explicit Item(Input& in) {
            in.relocate(_next);
            in.relocate(_previous);
        }

    private:
        friend ExclusiveBidirectionalList;
        friend builder::Image;

        T* _next;
        T* _previous;
    };

    class Iterator {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = T;
        using difference_type = std::ptrdiff_t;
        using pointer = T*;
        using reference = T&;

        explicit Iterator(T* item = nullptr) : _item(item) {}

        T& operator*() const { return *_item; }
        T* operator->() const { return _item; }
        bool operator==(Iterator const&) const = default;

        Iterator& operator++() {
            _item = next(*_item);
            return *this;
        }

        Iterator operator++(int) {
            Iterator const before = *this;
            ++*this;
            return before;
        }

    private:
        T* _item;
    };

    DECLARE_TYPE_ID(ExclusiveBidirectionalList, rtti::templateId("cstl::ExclusiveBidirectionalList",
                                                                 rtti::typeId<char>, rtti::typeId<char>));

    constexpr ExclusiveBidirectionalList() : _first(nullptr), _last(nullptr), _count(0) {}
    ExclusiveBidirectionalList(ExclusiveBidirectionalList const&) = delete;
    ExclusiveBidirectionalList& operator=(ExclusiveBidirectionalList const&) = delete;

    template <ImageInput Input>
    explicit ExclusiveBidirectionalList(Input& in) {
        in.relocate(_first);
        in.relocate(_last);
        in.record(this);
    }

    uint32_t size() const { return _count; }
    bool empty() const { return _count == 0; }

    /// Null at the ends of the list, and for an empty one.
    T* first() const { return _first; }
    T* last() const { return _last; }
    static T* next(T const& item) { return static_cast<Item const&>(item)._next; }
    static T* previous(T const& item) { return static_cast<Item const&>(item)._previous; }

    Iterator begin() const { return Iterator(_first); }
    Iterator end() const { return Iterator(); }

    /// Takes constant time, and so needs an item that is in this list or in none of its type.
    bool contains(T const& item) const { return previous(item) || _first == &item; }

    void push_back(T& item) { insertBefore(nullptr, item); }
    void push_front(T& item) { insertBefore(_first, item); }

    /// A null `position` stands for the end.
    void insertBefore(T* position, T& item) {
        T* const before = position ? previous(*position) : _last;
        _links(item)._next = position;
        _links(item)._previous = before;
        (before ? _links(*before)._next : _first) = &item;
        (position ? _links(*position)._previous : _last) = &item;
        ++_count;
    }

    /// Unlinks the item and returns the one that followed it. An item that is not linked is left alone.
    T* erase(T& item) {
        if (!contains(item)) {
            return nullptr;
        }
        T* const after = next(item);
        T* const before = previous(item);
        (before ? _links(*before)._next : _first) = after;
        (after ? _links(*after)._previous : _last) = before;
        _links(item)._next = nullptr;
        _links(item)._previous = nullptr;
        --_count;
        return after;
    }

    /// Unlinks and returns the first item, or null.
    T* pop_front() {
        T* const item = _first;
        if (item) {
            erase(*item);
        }
        return item;
    }

    void clear() {
        while (_first) {
            erase(*_first);
        }
    }

    /// Image hooks.
    bool _Validator() const requires isTypedList<T> {
        return isLinkChain(_first, _last, _count, next, previous);
    }

    bool isValidIn(auto const& directory) const requires isTypedList<T> {
        return (!_first || directory.holds(_first)) && _Validator();
    }

private:
    friend builder::Image;

    static Item& _links(T& item) { return static_cast<Item&>(item); }

    T* _first;
    T* _last;
    uint32_t _count;
};

IMAGE_LAYOUT(ExclusiveBidirectionalList<char>, 12);
IMAGE_LAYOUT(ExclusiveBidirectionalList<char>::Item, 8);

} // namespace cstl
