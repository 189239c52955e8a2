/*
 * Chooses one child by chance on reset, and evaluates that child alone until the next reset. The
 * constructor turns weights into probabilities, which reset takes off a random lot one after
 * another. current points to a node held by entries and owns nothing, so an instance has to find
 * its own. While no child is chosen, an empty pose is pushed in its place.
 */
#include "anim/RandomContainerNode.h"

#include "anim/NodeVisitor.h"
#include "anim/OperationQueue.h"
#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"
#include "math/RandGen.h"

DATACOMPILE_REGISTER(anim::RandomContainerNode);
DATACOMPILE_REGISTER(anim::RandomContainerNode::Entry);

namespace anim {

RandomContainerNode::Entry::Entry(datacompile::Input& in) {
    in.relocate(node);
    in.record(this);
}

RandomContainerNode::RandomContainerNode(std::span<Choice> choices)
    : entries(static_cast<uint32_t>(choices.size())) {
    float total = 0;
    for (Choice const& choice : choices) {
        total += choice.weight;
    }
    for (uint32_t i = 0; i < entries.size(); ++i) {
        // Takes the node out of the caller's choice; the destructor deletes it.
        entries[i].node = choices[i].node.release();
        // Weights 1 and 3 become 0.25 and 0.75. When they sum to 0, so does each probability, and
        // reset chooses nothing.
        entries[i].probability = total != 0 ? choices[i].weight / total : 0;
    }
}

RandomContainerNode::RandomContainerNode(datacompile::Input& in) : Node(in), entries(in) {
    in.record(this);
}

RandomContainerNode::RandomContainerNode(RandomContainerNode const& source,
                                         datainstance::PointerTranslator& translator) {
    if (!entries.assign(source.entries)) {
        translator.fail();
    }
    for (Entry& entry : entries) {
        entry.node = datainstance::cloneRef(entry.node, translator);
    }
    // Follows the loop because the chosen child's copy has to exist before it can be found.
    current = static_cast<Node*>(source.current ? translator.find(source.current) : nullptr);
}

RandomContainerNode::~RandomContainerNode() {
    for (Entry const& entry : entries) {
        delete entry.node;
    }
}

Node* RandomContainerNode::clone(datainstance::PointerTranslator& translator) const {
    return datainstance::copy(*this, translator);
}

void RandomContainerNode::destroyMembers(datainstance::PointerTranslator& translator) {
    for (Entry& entry : entries) {
        datainstance::destroyRef(entry.node, translator);
    }
}

void RandomContainerNode::reset() {
    current = nullptr;
    float lot = math::RandGen::getGlobal().getFloat();
    for (Entry const& entry : entries) {
        // When the chances add up to less than the lot, the last one that has any wins.
        if (entry.probability > 0) {
            current = entry.node;
        }
        // With chances of 0.25 and 0.75, a lot of 0.6 passes the first, drops to 0.35 and stops at
        // the second.
        if (lot <= entry.probability) {
            break;
        }
        lot -= entry.probability;
    }
    // The other children keep their state until they win. An entry without a node can win too, and
    // leaves current null.
    if (current) {
        current->reset();
    }
}

void RandomContainerNode::evaluate(OperationQueue* queue, FiredEvents& events, float dt) {
    if (current) {
        current->evaluate(queue, events, dt);
    } else if (queue) {
        queue->pushEmpty();
    }
}

void RandomContainerNode::accept(NodeVisitor& visitor) {
    visitor.visitRandomContainerNode(*this);
}

void RandomContainerNode::_forEachChild(ChildAction const& action) const {
    // Lists each entry and not just current, so that validation and visitors reach the whole tree.
    for (Entry const& entry : entries) {
        action(entry.node);
    }
}

} // namespace anim
