/*
 * Plays the current state or the mix that leads into it, then opens transitions by the events just
 * fired and takes at most one automatic transition. Starting a transition makes its target current
 * at once, while `activeTransition` carries the mix until it ends. The poses being left are frozen
 * in `sourceOperations`, which feeds both the mix and a state without a node. Each change of state
 * must therefore settle whether those poses are kept, added to or dropped.
 */
#include "anim/StateMachineNode.h"

#include "anim/FiredEvents.h"
#include "anim/MixTransition.h"
#include "anim/Network.h"
#include "anim/NodeVisitor.h"
#include "anim/TransitionConditionChecker.h"
#include "anim/detail/InstanceList.h"
#include "datacompile/AutoRegister.h"
#include "ovs/Log.h"

DATACOMPILE_REGISTER(anim::StateMachineNode);
DATACOMPILE_REGISTER(anim::StateMachineNode::Item);

namespace anim {
namespace {

constexpr char const* logChannel = "StateMachineNode";

/// The two capacities size allocations, so an image can't ask for just anything.
constexpr uint32_t maxStoredCapacity = 1 << 20;

// Compares addresses and never follows `wanted`, so the validator can ask about a pointer it has
// not yet checked. Null is in no list.
template <class T>
bool isListed(cstl::ExclusiveBidirectionalList<T> const& list, T const* wanted) {
    return std::ranges::any_of(list, [wanted](T const& item) { return &item == wanted; });
}

} // namespace

StateMachineNode::StateMachineNode(uint32_t recordCapacity, uint32_t queueCapacity,
                                   uint32_t initialEventCapacity)
    : initialState(nullptr),
      currentState(nullptr),
      activeTransition(nullptr),
      network(nullptr),
      conditionChecker(nullptr),
      sourceOperations(recordCapacity),
      eventCapacity(initialEventCapacity),
      operationQueueCapacity(queueCapacity) {}

StateMachineNode::StateMachineNode(datacompile::Input& in)
    : Node(in), Item(in), states(in), sourceOperations(in) {
    in.relocate(initialState);
    in.relocate(currentState);
    in.relocate(activeTransition);
    in.relocate(network);
    in.relocate(conditionChecker);
    // Stored queues start out empty, so there is nothing to mix from.
    if (std::exchange(sourceOperations.count, 0) != 0) {
        OVS_LOG_ERROR(logChannel)
            << "Importing not empty sourceOperations list, may result in crash on unimport";
    }
    in.record(this);
}

// An instance starts without a network, even if its source has one, and can then be given its own
// through `setNetwork`.
StateMachineNode::StateMachineNode(StateMachineNode const& source,
                                   datainstance::PointerTranslator& translator)
    : network(nullptr),
      conditionChecker(source.conditionChecker),
      sourceOperations(source.sourceOperations, translator),
      eventCapacity(source.eventCapacity),
      operationQueueCapacity(source.operationQueueCapacity) {
    detail::cloneList(states, source.states, translator);
    initialState = datainstance::cloneRef(source.initialState, translator);
    currentState = datainstance::cloneRef(source.currentState, translator);
    activeTransition = datainstance::cloneRef(source.activeTransition, translator);
}

StateMachineNode::~StateMachineNode() {
    while (State* const state = states.pop_front()) {
        delete state;
    }
    delete conditionChecker;
}

Node* StateMachineNode::clone(datainstance::PointerTranslator& translator) const {
    return datainstance::copy(*this, translator);
}

void StateMachineNode::destroyMembers(datainstance::PointerTranslator& translator) {
    if (network) {
        network->stateMachines.erase(*this);
    }
    detail::destroyList(states, translator);
    // The checker is shared with the source, so it must be out of reach of the destructor, which
    // deletes it.
    conditionChecker = nullptr;
}

State* StateMachineNode::addState(char const* name, std::unique_ptr<Node> node) {
    if (findState(name)) {
        OVS_LOG_ERROR(logChannel) << "Trying to add state with same name as already added one: '" << name
                                  << "'";
        return nullptr;
    }
    return &appendState(name, std::move(node));
}

State& StateMachineNode::appendState(char const* name, std::unique_ptr<Node> node) {
    State& state = *new State(name, std::move(node));
    states.push_back(state);
    if (!currentState) {
        currentState = initialState = &state;
    }
    return state;
}

void StateMachineNode::addTransition(State& source, char const* eventName, State& target,
                                     Accessor<float> mixTime, bool autoTransition, char const* condition) {
    if (mixTime.get() != 0 && !target.node) {
        OVS_LOG_WARNING(logChannel) << "Attempt to create MixTransition to no-animation state " << target.name
                                    << ". Forcing mix time to 0";
        mixTime = 0;
    }
    // The value of the mix time at this moment settles the kind of transition for good. An
    // accessor that reads 0 now gives a plain transition, whatever it reads later.
    source.transitions.push_back(
        mixTime.get() == 0
            ? *new Transition(eventName, target, autoTransition, condition)
            : *new MixTransition(source, eventName, target, mixTime, autoTransition, condition));
}

bool StateMachineNode::setInitialState(char const* name) {
    State* const state = findState(name);
    if (state) {
        initialState = state;
    }
    return state != nullptr;
}

// Conditional transitions leave the old checker before they join the new one, and the member
// changes only after the loop, which still needs the old one. Only transitions that are in the
// states by now are attached.
void StateMachineNode::setConditionChecker(TransitionConditionChecker* checker) {
    for (State const& state : states) {
        for (Transition& transition : state.transitions) {
            if (transition.condition && conditionChecker) {
                conditionChecker->detachTransition(*this, transition);
            }
            if (transition.condition && checker) {
                checker->attachTransition(*this, transition);
            }
        }
    }
    conditionChecker = checker;
}

bool StateMachineNode::setNetwork(Network* owner) {
    // To move to another network, pass null first. Even the present network is refused when it is
    // given again.
    if (network && owner) {
        OVS_LOG_ERROR("AnimGraphNode") << "State machine node should belong to only one network";
        return false;
    }
    network = owner;
    return true;
}

State* StateMachineNode::findState(char const* name) const {
    for (State& state : states) {
        if (name && std::strcmp(state.name, name) == 0) {
            return &state;
        }
    }
    return nullptr;
}

char const* StateMachineNode::currentStateName() const {
    return currentState ? currentState->name : "NULL";
}

bool StateMachineNode::setState(char const* name) {
    State* const state = findState(name);
    if (state) {
        // Otherwise a state without a node would go on showing the poses frozen earlier.
        sourceOperations.count = 0;
        _jumpTo(*state);
    }
    return state != nullptr;
}

bool StateMachineNode::canTransitionTo(char const* name) const {
    return _findAllowedTransition(name) != nullptr;
}

void StateMachineNode::tryTransition(char const* name) {
    if (Transition* const transition = _findAllowedTransition(name)) {
        startTransition(*transition);
    }
}

void StateMachineNode::startTransition(Transition& transition) {
    // This comes before `begin`, which restarts the target: that may be the very state that is being left.
    if (currentState->node) {
        bool const willMix = !(transition.mixTime() <= 0);
        // The pose is needed in two cases: a mix starts from it, or a target without a node goes
        // on showing it. In any other case nothing will read the old poses, and they are dropped.
        if (willMix || !transition.target->node) {
            _recordOutgoingPose();
        } else {
            sourceOperations.count = 0;
        }
    }
    transition.begin();
    _enter(*transition.target);
    // A transition that is already over after `begin` leaves no mix to run, and the target plays
    // alone from the next evaluation.
    activeTransition = transition.isRunning() ? &transition : nullptr;
}

void StateMachineNode::reset() {
    if (initialState) {
        _jumpTo(*initialState);
    }
    // With no events, only the ungated transitions stay enabled, in every state and not just the
    // initial one.
    for (State& state : states) {
        state.updateEnabledTransitions({});
    }
}

void StateMachineNode::evaluate(OperationQueue* queue, FiredEvents& events, float dt) {
    if (!currentState) {
        if (queue) {
            queue->pushEmpty();
        }
        return;
    }
    // The list may already hold events of other nodes. If it has 3 before and 5 after, only the
    // last 2 belong to this evaluation, and only they can open transitions or be marked new.
    uint32_t const countBefore = events.count();
    if (activeTransition && activeTransition->isRunning()) {
        activeTransition->evaluate(sourceOperations, queue, events, dt);
    } else {
        // A mix that ended in an earlier evaluation is let go here, and from now on the state
        // plays alone.
        activeTransition = nullptr;
        _evaluateCurrentState(queue, events, dt);
    }
    // `_enter` sets the flag, so the marking happens once, in the first evaluation after entry.
    // During a mix the current state is already the target.
    if (std::exchange(currentState->isFresh, false)) {
        events.markNew(countBefore);
    }
    eventCapacity = std::max(eventCapacity, events.count());
    currentState->updateEnabledTransitions(events.entries().subspan(countBefore));
    // This comes last because it can change `currentState`. The new state is first evaluated in
    // the next call.
    _takeAutomaticTransition(events);
}

void StateMachineNode::accept(NodeVisitor& visitor) {
    visitor.visitStateMachineNode(*this);
}

bool StateMachineNode::_Validator() const {
    bool hasActiveTransition = false;
    for (State const& state : states) {
        auto const staysInside = [this](Transition const& way) { return isListed(states, way.target); };
        // The state may not have had its turn yet.
        if (!state.transitions._Validator() || !std::ranges::all_of(state.transitions, staysInside)) {
            return false;
        }
        // The active transition must leave one of the machine's own states. When it is null this
        // stays false, which the final test allows.
        hasActiveTransition |= isListed(state.transitions, activeTransition);
    }
    auto const isOwn = [this](State const* state) {
        return state ? isListed(states, state) : states.empty();
    };
    return isOwn(initialState) && isOwn(currentState) && (!activeTransition || hasActiveTransition) &&
           eventCapacity <= maxStoredCapacity && operationQueueCapacity <= maxStoredCapacity;
}

void StateMachineNode::_forEachChild(ChildAction const& action) const {
    for (State const& state : states) {
        action(state.node);
    }
}

// Gated transitions start closed, so events from before the entry cannot open them.
void StateMachineNode::_enter(State& state) {
    currentState = &state;
    state.isFresh = true;
    state.updateEnabledTransitions({});
}

// Leaves `sourceOperations` alone: `setState` empties it beforehand, and after a reset
// `_recordOutgoingPose` or the evaluation of a state with a node does so.
void StateMachineNode::_jumpTo(State& state) {
    _enter(state);
    activeTransition = nullptr;
    if (state.node) {
        state.node->reset();
    }
}

bool StateMachineNode::_isAllowed(Transition const& transition) const {
    return !transition.condition || !conditionChecker || conditionChecker->check(*this, transition);
}

Transition* StateMachineNode::_findAllowedTransition(char const* targetName) const {
    State const* const target = findState(targetName);
    if (!target) {
        return nullptr;
    }
    for (Transition& transition : currentState->transitions) {
        if (transition.target == target && transition.enabled) {
            // The first enabled match decides. If its condition refuses, later transitions to the
            // same target are not tried.
            return _isAllowed(transition) ? &transition : nullptr;
        }
    }
    return nullptr;
}

void StateMachineNode::_evaluateCurrentState(OperationQueue* queue, FiredEvents& events, float dt) {
    // The state's own events go in ahead of those its node fires.
    currentState->collectEntryEvents(events);
    currentState->collectSpanningEvents(events);
    if (currentState->node) {
        // A state with a node covers the frozen poses. One without a node plays them again in
        // every evaluation, so there they must stay.
        sourceOperations.count = 0;
        currentState->node->evaluate(queue, events, dt);
    } else if (queue) {
        playSourceOperations(sourceOperations, *queue);
    }
}

void StateMachineNode::_takeAutomaticTransition(FiredEvents& events) {
    // Unlike in `_findAllowedTransition`, a refusal moves the search on to the next transition.
    // The return after the start is needed, since `currentState` is by then another state than the
    // one whose list is being walked.
    for (Transition& transition : currentState->transitions) {
        if (transition.enabled && transition.autoTransition && _isAllowed(transition)) {
            // Exit events must be collected while the old state is still current. They come after
            // the gates were updated, so they open no transition.
            currentState->collectExitEvents(events);
            startTransition(transition);
            return;
        }
    }
}

// Freezes what the current state shows, for `startTransition`. If a mix is running, its earlier
// poses are kept and this one is added on top, so a mix that is cut short can itself be mixed
// from.
void StateMachineNode::_recordOutgoingPose() {
    if (!activeTransition) {
        // The state shows alone. A reset may have left poses of the mix that it broke off.
        sourceOperations.count = 0;
    }
    // How far the broken-off mix had come: 0.1 elapsed of a mix time of 0.4 gives 0.25. Without a
    // mix the weight is 0.
    float const weight = activeTransition ? activeTransition->elapsed() / activeTransition->mixTime() : 0;
    NodeBlendRecord* const record = sourceOperations.push(weight);
    // Without a record this pose is left out, and those frozen before it stay.
    if (!record) {
        return;
    }
    record->operations.begin(operationQueueCapacity);
    // The step of 0 takes the pose without moving time on. Events fired meanwhile go into a local
    // list and are dropped, as this evaluation is not part of normal play.
    FiredEvents unheard(eventCapacity);
    currentState->node->evaluate(&record->operations, unheard, 0);
}

} // namespace anim
