#pragma once

#include "cstl/ImageLayout.h"
#include "cstl/LinkChain.h"
#include "cstl/TypeId.h"
#include "mem/New.h"

#include <algorithm>
#include <iterator>

namespace cstl {

/// A node of `BidirectionalList`.
template <class T>
struct BidirectionalListStoreItem {
    DECLARE_TYPE_ID(BidirectionalListStoreItem,
                    rtti::templateId("cstl::BidirectionalListStoreItem", rtti::typeId<T>));

    template <class... Args>
    explicit BidirectionalListStoreItem(std::in_place_t, Args&&... args)
        : previous(nullptr), next(nullptr), value(std::forward<Args>(args)...) {}

    template <ImageInput Input>
    requires std::constructible_from<T, Input&>
    explicit BidirectionalListStoreItem(Input& in) : value(in) {
        in.relocate(previous);
        in.relocate(next);
    }

    BidirectionalListStoreItem* previous;
    BidirectionalListStoreItem* next;
    T value;
};

/// A doubly linked list of values whose nodes come from a pool. A walk erases through `it = list.erase(it)`.
///
/// The list may lie in a data image. Nodes stored with it belong to the image and must not be erased; nodes
/// added at run time come from the default pool, and their owner erases them before the image is unloaded.
template <class T>
class BidirectionalList {
public:
    using Node = BidirectionalListStoreItem<T>;

    template <class Value>
    class BasicIterator {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = T;
        using difference_type = std::ptrdiff_t;
        using pointer = Value*;
        using reference = Value&;

        explicit BasicIterator(Node* node = nullptr) : _node(node) {}

        Value& operator*() const { return _node->value; }
        Value* operator->() const { return &_node->value; }
        bool operator==(BasicIterator const&) const = default;

        BasicIterator& operator++() {
            _node = _node->next;
            return *this;
        }

        BasicIterator operator++(int) { return BasicIterator(std::exchange(_node, _node->next)); }

    private:
        friend BidirectionalList;

        Node* _node;
    };

    using Iterator = BasicIterator<T>;
    using ConstIterator = BasicIterator<T const>;

    DECLARE_TYPE_ID(BidirectionalList, rtti::containerId("cstl::BidirectionalList"));

    BidirectionalList() : BidirectionalList(mem::defaultPool()) {}
    explicit BidirectionalList(mem::PoolPtr const& pool)
        : _first(nullptr), _last(nullptr), _count(0), _pool(pool) {}
    BidirectionalList(BidirectionalList const&) = delete;
    BidirectionalList& operator=(BidirectionalList const&) = delete;
    ~BidirectionalList() { clear(); }

    template <ImageInput Input>
    explicit BidirectionalList(Input& in) : _pool(mem::defaultPool()) {
        in.relocate(_first);
        in.relocate(_last);
        in.checkLater(this, 1, _count);
        in.record(this);
    }

    uint32_t size() const { return _count; }
    bool empty() const { return _count == 0; }
    T& front() { return _first->value; }
    T const& front() const { return _first->value; }
    T& back() { return _last->value; }
    T const& back() const { return _last->value; }

    Iterator begin() { return Iterator(_first); }
    Iterator end() { return Iterator(); }
    ConstIterator begin() const { return ConstIterator(_first); }
    ConstIterator end() const { return ConstIterator(); }

    /// Each gives the position of the new value, or `end()` when the pool is exhausted.
    Iterator push_back(T value) { return emplace(end(), std::move(value)); }
    Iterator push_front(T value) { return emplace(begin(), std::move(value)); }

    /// Constructs a value before `position`.
    template <class... Args>
    Iterator emplace(Iterator position, Args&&... args) {
        Node* const node = mem::create<Node>(_pool, std::in_place, std::forward<Args>(args)...);
        if (node) {
            node->next = position._node;
            node->previous = node->next ? node->next->previous : _last;
            (node->previous ? node->previous->next : _first) = node;
            (node->next ? node->next->previous : _last) = node;
            ++_count;
        }
        return Iterator(node);
    }

    /// Returns the position that followed.
    Iterator erase(Iterator position) {
        Node* const node = position._node;
        Iterator const following(node->next);
        (node->previous ? node->previous->next : _first) = node->next;
        (node->next ? node->next->previous : _last) = node->previous;
        --_count;
        mem::destroy(_pool, node);
        return following;
    }

    /// Erases the first value equal to `value`; false when there is none.
    bool remove(T const& value) {
        for (Iterator position = begin(); position != end(); ++position) {
            if (*position == value) {
                erase(position);
                return true;
            }
        }
        return false;
    }

    void pop_front() { erase(begin()); }
    void pop_back() { erase(Iterator(_last)); }

    void clear() {
        while (!empty()) {
            pop_front();
        }
    }

    /// Image hooks.
    bool _Validator() const requires isTypedList<T> {
        return isLinkChain(
            _first, _last, _count, [](Node const& node) { return node.next; },
            [](Node const& node) { return node.previous; });
    }

    bool isValidIn(auto const& directory) const {
        if constexpr (!isTypedList<T>) {
            return true;
        } else if ((_first && !directory.holds(_first)) || !_Validator()) {
            return false;
        } else if constexpr (requires(T const& value) { value.isValidIn(directory); }) {
            return std::all_of(begin(), end(), [&](T const& value) { return value.isValidIn(directory); });
        }
        return true;
    }

    void _Destructor() { _pool.reset(); }

private:
    friend builder::Image;

    Node* _first;
    Node* _last;
    uint32_t _count;
    mem::PoolPtr _pool;
};

IMAGE_LAYOUT(BidirectionalList<char>, 16);

} // namespace cstl
