/*
 * Builds, clones and tears down a state, and decides which of its transitions are open. A clone
 * has its own node and transitions but shares name and event list with its source, so
 * `destroyMembers` undoes a clone while the destructor frees a state that owns everything.
 */
#include "anim/State.h"

#include "anim/FiredEvents.h"
#include "anim/detail/InstanceList.h"
#include "datacompile/AutoRegister.h"
#include "mem/Malloc.h"

DATACOMPILE_REGISTER(anim::State);
DATACOMPILE_REGISTER(anim::State::Item);

namespace anim {

State::State(char const* stateName, std::unique_ptr<Node> stateNode)
    : name(ovsStrdupNew(stateName)), node(stateNode.release()) {}

State::State(datacompile::Input& in) : EventOwner(in), Item(in), transitions(in) {
    in.relocateString(name);
    in.relocate(node);
    in.record(this);
}

State::State(State const& source, datainstance::PointerTranslator& translator)
    : name(source.name), node(datainstance::cloneRef(source.node, translator)) {
    eventList = source.eventList;
    detail::cloneList(transitions, source.transitions, translator);
}

State::~State() {
    delete node;
    while (Transition* const transition = transitions.pop_front()) {
        delete transition;
    }
    delete[] name;
}

void State::destroyMembers(datainstance::PointerTranslator& translator) {
    detail::destroyList(transitions, translator);
    datainstance::destroyRef(node, translator);
    eventList = nullptr;
    // The destructor would free a name that belongs to the source.
    name = nullptr;
}

void State::updateEnabledTransitions(std::span<FiredEvent const> events) {
    for (Transition& transition : transitions) {
        auto const opensIt = [&](FiredEvent const& entry) {
            return entry.event->nameView() == transition.eventName;
        };
        // Every call sets the flag anew, so an event holds a gated transition open only until the
        // next call.
        transition.enabled = !transition.isGated() || std::ranges::any_of(events, opensIt);
    }
}

bool State::_Validator() const {
    return name && std::ranges::all_of(transitions, [this](auto const& way) { return way.canLeave(*this); });
}

} // namespace anim
