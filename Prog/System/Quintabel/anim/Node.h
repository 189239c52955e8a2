#pragma once

#include "cstl/ImageLayout.h"
#include "cstl/TypeId.h"

#include <functional>

namespace datainstance {
class PointerTranslator;
}

namespace anim {

class FiredEvents;
class NodeVisitor;
class OperationQueue;

enum class VisitOrder : uint32_t {
    /// The direct children only.
    Children,
    /// All descendants, each before its own children.
    PreOrder,
    /// All descendants, each after its own children.
    PostOrder
};

/// One step of a network's tree. A node lies in an image, or is an instance made by `datainstance`, or was
/// built with `new`; the last two own their children.
class Node {
public:
    /// Trees are walked recursively, so those that come from files are limited.
    static constexpr uint32_t maxDepth = 128;
    /// And they hold no more nodes than one pass can copy.
    static constexpr uint32_t maxTreeSize = 10240;

    Node(Node const&) = delete;
    Node& operator=(Node const&) = delete;
    virtual ~Node() = default;

    virtual rtti::TypeId typeId() const = 0;

    /// For `datainstance`. An instance shares clips, mappings, events, names and masks with its source.
    virtual Node* clone(datainstance::PointerTranslator& translator) const = 0;
    virtual void destroyMembers(datainstance::PointerTranslator& translator) = 0;

    /// Puts the node, and what it plays, back to the start.
    virtual void reset() = 0;

    /// Moves on by `dt` seconds, adds the events passed to `events`, and pushes operations that leave one
    /// pose. Without a queue it does all but the last.
    virtual void evaluate(OperationQueue* queue, FiredEvents& events, float dt) = 0;

    virtual void accept(NodeVisitor& visitor) = 0;
    void visitChildren(NodeVisitor& visitor, VisitOrder order) const;

    /// Image hook: refuses a tree that is too deep or too large, and so any that leads back into itself.
    bool _Validator() const;

protected:
    using ChildAction = std::function<void(Node* child)>;

    Node() = default;
    explicit Node(datacompile::Input& in);

private:
    /// May pass null.
    virtual void _forEachChild(ChildAction const&) const {}

    /// Whether `_forEachChild` will come to an end, in an image that has not been validated yet.
    virtual bool _canListChildren() const { return true; }

    bool _fits(uint32_t levels, uint32_t& nodesLeft) const;
};

IMAGE_LAYOUT(Node, 4);

} // namespace anim
