#pragma once

#include "cstl/ArrayPooled.h"
#include "cstl/DeferredDeletion.h"
#include "cstl/TypeId.h"
#include "cstl/WeakHandle.h"
#include "game/model/ModelPool.h"
#include "game/model/Observer.h"
#include "game/model/PooledText.h"

#include <string_view>

namespace net::rpc {
class StreamBoth;
}

namespace model {

/// A node of the data model: an optional name, ordered children, observers and, in most kinds, a value.
///
/// A node is made by `model::create` and is its creator's until `addSub` gives it to a parent. Observers may
/// delete any node while they are being told: whoever uses a node across a notification holds a `UseScope`,
/// which keeps its memory, and asks `isDeletionRequested` afterwards. UI thread only.
class BaseNode : public cstl::DeferredDeletion, public cstl::HandleTarget<BaseNode> {
public:
    /// Only for the pool: a node ends through `delSub` or `destroy`.
    ~BaseNode() override = default;

    /// The type id of the node's kind.
    virtual rtti::TypeId getInstanceRtti() const = 0;

    /// False for a kind that has no value.
    virtual bool writeValue(net::rpc::StreamBoth&) const { return false; }

    /// Stores the value as the kind's setter does. A value that is cut short changes nothing.
    virtual void readValue(net::rpc::StreamBoth&) {}

    /// Null for an unnamed node.
    char const* getName() const { return _name.orNull(); }
    BaseNode* getParent() const { return _parent; }
    uint32_t getSubIndex() const { return _subIndex; }
    uint32_t getSubsCount() const { return _subs.size(); }

    /// These give null when there is no such child.
    BaseNode* getSub(uint32_t index) const { return index < _subs.size() ? _subs[index] : nullptr; }
    BaseNode* lookup(std::string_view name) const;
    BaseNode* lookup(char const* name) const { return name ? lookup(std::string_view(name)) : nullptr; }

    /// Appends a child and owns it from then on. False, with nothing changed, when its name is taken, when it
    /// has a parent or would become its own ancestor, and when the pool is exhausted.
    bool addSub(BaseNode* child);

    /// The same for a node that has just been created, or null: it is freed when it is refused.
    bool addSubOrDestroy(BaseNode* child);

    /// Deletes a child with its subtree, bottom-up and last to first. False for anything but a child.
    bool delSub(BaseNode* child);
    void clear();

    /// Deletes this node, through its parent if it has one. The manager's root ignores it.
    void destroy();

    /// The newest observer is told first. One that watches a node already leaves that one.
    void addObserver(Observer* observer);
    void remObserver(Observer* observer);
    void notify(BaseNode* subject, EventCode code);

protected:
    /// The name is copied, and may be null.
    explicit BaseNode(char const* name);

    /// Tells this node's observers and then the parent's that the value has changed.
    void _notifyChange();

private:
    friend class Manager;

    using Nodes = cstl::ArrayPooled<BaseNode*>;

    bool _canTake(BaseNode const& child) const;
    bool _attach(BaseNode& child);
    void _detach(BaseNode& child);

    /// Where `name` is or belongs in `_subsByName`.
    size_t _namePosition(std::string_view name) const;

    /// Cuts the last ties, and frees the node as soon as nobody is using it.
    void _retire();
    void _deleteNow() override;

    BaseNode* _parent = nullptr;
    PooledText _name;
    uint32_t _subIndex = 0;
    bool _isRoot = false;
    /// Its deletion has begun: it takes no more children and is not deleted a second time.
    bool _isLeaving = false;
    Nodes _subs;
    /// The named children, sorted.
    Nodes _subsByName;
    cstl::SafeExclusiveBDList<Observer> _observers;
};

/// The base of the kind `T`, which supplies its type id.
template <class T>
class NodeDeclarator : public BaseNode {
public:
    rtti::TypeId getInstanceRtti() const final { return rtti::typeId<T>; }

protected:
    using BaseNode::BaseNode;
};

/// `node` if it is of the kind `T`, otherwise null.
template <class T>
T* nodeCast(BaseNode* node) {
    return node && node->getInstanceRtti() == rtti::typeId<T> ? static_cast<T*>(node) : nullptr;
}

/// The child of that name and kind, added if there is none. Null when another kind has the name, when the
/// pool is exhausted, and when an observer deletes the new node at once.
template <class T>
T* getOrCreateSub(BaseNode* parent, char const* name) {
    if (T* const existing = nodeCast<T>(parent->lookup(name))) {
        return existing;
    }
    cstl::WeakPtr<T> const node = create<T>(name);
    parent->addSubOrDestroy(node.get());
    return node.get();
}

} // namespace model
