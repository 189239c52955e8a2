/*
 * Fades from the operations that the source state left behind into the live output of the target's
 * node. begin sets the clock to zero, each evaluate moves it on and queues the source, the target
 * and then the mix of both, and the weight is the elapsed share of the mix time. The two node
 * pointers are copies of those in the states, which canLeave compares again before the transition
 * is taken.
 */
#include "anim/MixTransition.h"

#include "anim/BlendNodeList.h"
#include "anim/State.h"
#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"

#include <cmath>

DATACOMPILE_REGISTER(anim::MixTransition);

namespace anim {

MixTransition::MixTransition(State const& source, char const* gateEvent, State& targetState,
                             Accessor<float> const& seconds, bool isAutomatic, char const* conditionName)
    : Transition(gateEvent, targetState, isAutomatic, conditionName),
      elapsedTime(0),
      duration(seconds),
      sourceNode(source.node),
      targetNode(targetState.node) {}

MixTransition::MixTransition(datacompile::Input& in) : Transition(in), duration(in) {
    in.relocate(sourceNode);
    in.relocate(targetNode);
    in.record(this);
}

MixTransition::MixTransition(MixTransition const& source, datainstance::PointerTranslator& translator)
    : Transition(source, translator),
      elapsedTime(source.elapsedTime),
      duration(source.duration, translator),
      sourceNode(datainstance::cloneRef(source.sourceNode, translator)),
      targetNode(datainstance::cloneRef(source.targetNode, translator)) {}

Transition* MixTransition::clone(datainstance::PointerTranslator& translator) const {
    return datainstance::copy(*this, translator);
}

// The nodes are left alone because the states own them.
void MixTransition::destroyMembers(datainstance::PointerTranslator& translator) {
    duration.destroyMembers(translator);
    Transition::destroyMembers(translator);
}

void MixTransition::begin() {
    elapsedTime = 0;
    Transition::begin();
}

void MixTransition::evaluate(BlendNodeList& sourceOperations, OperationQueue* queue, FiredEvents& events,
                             float dt) {
    // A mix has no direction: it also ends while the network plays backwards.
    elapsedTime += std::abs(dt);
    // Without a queue no pose is built, but the clock and the target's events still move on.
    if (queue) {
        playSourceOperations(sourceOperations, *queue);
    }
    if (targetNode) {
        targetNode->evaluate(queue, events, dt);
    }
    if (targetNode && queue) {
        // The mix combines the two results queued before it, so it has to come last. After 0.1 of
        // a mix time of 0.4 the weight is 0.25.
        pushMix(*queue, elapsedTime / mixTime());
    }
}

// A node that was replaced in its state since this transition was made blocks it. A null node here
// matches whatever the state has.
bool MixTransition::canLeave(State const& source) const {
    return Transition::canLeave(source) && (!sourceNode || sourceNode == source.node) &&
           (!targetNode || targetNode == target->node);
}

} // namespace anim
