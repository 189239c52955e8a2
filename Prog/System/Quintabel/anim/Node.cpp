/*
 * Walks a node's tree, either to show its nodes to a visitor or to check its depth and size. Both
 * walks go through _forEachChild, which a kind with children overrides, and both skip null
 * children.
 */
#include "anim/Node.h"

#include "datacompile/AutoRegister.h"
#include "datainstance/PointerTranslator.h"

DATACOMPILE_REGISTER(anim::Node);

namespace anim {

static_assert(Node::maxTreeSize == datainstance::PointerTranslator::maxEntries);

Node::Node(datacompile::Input& in) {
    in.record(this);
}

void Node::visitChildren(NodeVisitor& visitor, VisitOrder order) const {
    _forEachChild([&visitor, order](Node* child) {
        if (!child || order > VisitOrder::PostOrder) {
            return;
        }
        if (order == VisitOrder::PostOrder) {
            child->visitChildren(visitor, order);
        }
        child->accept(visitor);
        if (order == VisitOrder::PreOrder) {
            child->visitChildren(visitor, order);
        }
    });
}

bool Node::_Validator() const {
    // A shared node counts once for each way to it, as it does for the time an evaluation takes.
    uint32_t nodesLeft = maxTreeSize;
    return _fits(maxDepth, nodesLeft);
}

// levels goes down by one per generation, while nodesLeft is shared by the whole walk. The root
// gets 128 levels, so a node in generation 129 finds 0 and fails the tree.
bool Node::_fits(uint32_t levels, uint32_t& nodesLeft) const {
    if (levels == 0 || nodesLeft == 0 || !_canListChildren()) {
        return false;
    }
    --nodesLeft;
    bool fits = true;
    _forEachChild([&](Node* child) { fits = fits && (!child || child->_fits(levels - 1, nodesLeft)); });
    return fits;
}

} // namespace anim
