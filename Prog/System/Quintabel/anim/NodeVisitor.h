/*
 * Lets code act on nodes by their concrete kind: a node's accept calls the method for that kind,
 * and one that isn't overridden does nothing. Going down the tree is left to Node::visitChildren.
 * The methods take references, so forward declarations are enough.
 */
#pragma once

namespace anim {

class AnimationNode;
class Blend2MatchEventsNode;
class Blend2Node;
class FilterNode;
class NullNode;
class RandomContainerNode;
class SingleFrameNode;
class StateMachineNode;

/// What `Node::accept` calls. Override the kinds that are of interest.
class NodeVisitor {
public:
    virtual ~NodeVisitor() = default;

    virtual void visitAnimationNode(AnimationNode&) {}
    virtual void visitBlend2MatchEventsNode(Blend2MatchEventsNode&) {}
    virtual void visitBlend2Node(Blend2Node&) {}
    virtual void visitFilterNode(FilterNode&) {}
    virtual void visitNullNode(NullNode&) {}
    virtual void visitRandomContainerNode(RandomContainerNode&) {}
    virtual void visitSingleFrameNode(SingleFrameNode&) {}
    virtual void visitStateMachineNode(StateMachineNode&) {}
};

} // namespace anim
