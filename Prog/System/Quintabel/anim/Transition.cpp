/*
 * Builds, clones and starts a transition that switches states at once. The first constructor
 * duplicates its texts and the destructor frees them, but a clone shares the text pointers of its
 * source, so destroyMembers has to run on a clone before its destructor does.
 */
#include "anim/Transition.h"

#include "anim/State.h"
#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"
#include "mem/Malloc.h"

DATACOMPILE_REGISTER(anim::Transition);
DATACOMPILE_REGISTER(anim::Transition::Item);

namespace anim {

Transition::Transition(char const* gateEvent, State& targetState, bool isAutomatic, char const* conditionName)
    : enabled(false),
      autoTransition(isAutomatic),
      target(&targetState),
      eventName(ovsStrdupNew(gateEvent)),
      condition(conditionName ? ovsStrdupNew(conditionName) : nullptr),
      reserved(nullptr) {}

Transition::Transition(datacompile::Input& in) : Item(in) {
    in.relocate(target);
    in.relocateString(eventName);
    in.relocateString(condition);
    in.relocate(reserved);
    in.record(this);
}

Transition::Transition(Transition const& source, datainstance::PointerTranslator& translator)
    : enabled(source.enabled),
      autoTransition(source.autoTransition),
      target(datainstance::cloneRef(source.target, translator)),
      eventName(source.eventName),
      condition(source.condition),
      reserved(source.reserved) {}

Transition::~Transition() {
    delete[] eventName;
    delete[] condition;
}

Transition* Transition::clone(datainstance::PointerTranslator& translator) const {
    return datainstance::copy(*this, translator);
}

void Transition::destroyMembers(datainstance::PointerTranslator&) {
    // Dropping the pointers keeps the destructor from freeing texts that still belong to the
    // source; delete[] on null does nothing.
    eventName = condition = nullptr;
}

void Transition::begin() {
    // A target state without a node has nothing to restart.
    if (target->node) {
        target->node->reset();
    }
}

} // namespace anim
