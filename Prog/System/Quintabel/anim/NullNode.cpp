/*
 * Plays as a node without animation, which shares its events with its instances and reports them
 * on each evaluation.
 */
#include "anim/NullNode.h"

#include "anim/NodeVisitor.h"
#include "anim/OperationQueue.h"
#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"

DATACOMPILE_REGISTER(anim::NullNode);

namespace anim {

NullNode::NullNode(char const* name)
    : EventOwner(std::make_unique<EventList>(name, TimeSeg{0, 1})), id(name) {}

NullNode::NullNode(datacompile::Input& in) : Node(in), EventOwner(in), id(in) {
    in.record(this);
}

NullNode::NullNode(NullNode const& source, datainstance::PointerTranslator&) : id(source.id) {
    eventList = source.eventList;
}

Node* NullNode::clone(datainstance::PointerTranslator& translator) const {
    return datainstance::copy(*this, translator);
}

void NullNode::destroyMembers(datainstance::PointerTranslator&) {
    // The list is shared with the source, so the instance only lets go of it.
    eventList = nullptr;
}

void NullNode::evaluate(OperationQueue* queue, FiredEvents& events, float) {
    // A node has to leave one pose in the queue, so an empty one is pushed. Events are collected
    // without a queue too.
    if (queue) {
        queue->pushEmpty();
    }
    collectSpanningEvents(events);
}

void NullNode::accept(NodeVisitor& visitor) {
    visitor.visitNullNode(*this);
}

} // namespace anim
