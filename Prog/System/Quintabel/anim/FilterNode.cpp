/*
 * Evaluates one input node and then queues an operation that applies a channel mask to what the
 * input has pushed. The node owns its input, but clones share the mask of their source, so cloning
 * and destroyMembers treat the two differently.
 */
#include "anim/FilterNode.h"

#include "anim/NodeVisitor.h"
#include "anim/OperationQueue.h"
#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"

DATACOMPILE_REGISTER(anim::FilterData);
DATACOMPILE_REGISTER(anim::FilterNode);

namespace anim {

FilterData::FilterData(datacompile::Input& in) : mask(in) {
    in.record(this);
}

FilterNode::FilterNode(datacompile::Input& in) : Node(in) {
    in.relocate(input);
    in.relocate(filter);
    in.record(this);
}

FilterNode::FilterNode(FilterNode const& source, datainstance::PointerTranslator& translator)
    : input(datainstance::cloneRef(source.input, translator)), filter(source.filter) {}

FilterNode::~FilterNode() {
    delete input;
    delete filter;
}

Node* FilterNode::clone(datainstance::PointerTranslator& translator) const {
    return datainstance::copy(*this, translator);
}

void FilterNode::destroyMembers(datainstance::PointerTranslator& translator) {
    datainstance::destroyRef(input, translator);
    // The mask may belong to the source of this clone. Letting go of it here keeps the destructor
    // from deleting it.
    filter = nullptr;
}

void FilterNode::evaluate(OperationQueue* queue, FiredEvents& events, float dt) {
    input->evaluate(queue, events, dt);
    // Without a queue the input still advances and reports its events.
    if (queue) {
        queue->pushFilter(*filter);
    }
}

void FilterNode::accept(NodeVisitor& visitor) {
    visitor.visitFilterNode(*this);
}

} // namespace anim
