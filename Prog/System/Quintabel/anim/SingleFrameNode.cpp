/*
 * Plays one still point of a clip, at a fraction that is read afresh in every evaluation. It
 * ignores the time step and the event list, and a clone shares clip and mapping with its source
 * while its accessor is cloned through the translator.
 */
#include "anim/SingleFrameNode.h"

#include "anim/Clip.h"
#include "anim/NodeMapping.h"
#include "anim/NodeVisitor.h"
#include "anim/OperationQueue.h"
#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"

DATACOMPILE_REGISTER(anim::SingleFrameNode);

namespace anim {

SingleFrameNode::SingleFrameNode(datacompile::Input& in) : Node(in), frameTime(in) {
    in.relocate(mapping);
    in.relocate(clip);
    in.record(this);
}

SingleFrameNode::SingleFrameNode(SingleFrameNode const& source, datainstance::PointerTranslator& translator)
    : clip(source.clip), mapping(source.mapping), frameTime(source.frameTime, translator) {}

Node* SingleFrameNode::clone(datainstance::PointerTranslator& translator) const {
    return datainstance::copy(*this, translator);
}

void SingleFrameNode::destroyMembers(datainstance::PointerTranslator& translator) {
    frameTime.destroyMembers(translator);
}

void SingleFrameNode::evaluate(OperationQueue* queue, FiredEvents&, float) {
    if (queue && clip) {
        // A fraction of 0.25 in a clip of 2 seconds samples at 0.5. The step of 0 means that no
        // time passes.
        queue->pushSample(*clip, mapping, frameTime.get() * clip->duration, 0);
    } else if (queue) {
        queue->pushEmpty();
    }
}

void SingleFrameNode::accept(NodeVisitor& visitor) {
    visitor.visitSingleFrameNode(*this);
}

} // namespace anim
