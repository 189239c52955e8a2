/*
 * Plays a tree of nodes: time gathers in pendingTime, and evaluate spends it by letting the root
 * push operations into one shared queue, which is then resolved into the pose. State changes by
 * name go to the listed state machines, which belong to the tree and are only linked here. Events
 * reach listeners through a dispatcher that exists only once a listener was added.
 */
#include "anim/Network.h"

#include "anim/EventDispatcher.h"
#include "anim/GlobalParameterHolder.h"
#include "datacompile/AutoRegister.h"
#include "datainstance/Instancing.h"

#include <cmath>

DATACOMPILE_REGISTER(anim::Network);

namespace anim {
namespace {

// Shared by all networks and started afresh by each evaluate, so two evaluations must not overlap.
OperationQueue evaluationQueue(Network::queueCapacity);

} // namespace

using datainstance::cloneRef;
using datainstance::destroyRef;

Network::Network(std::unique_ptr<Node> rootNode) : Network(std::move(rootNode), nullptr) {}

Network::Network(std::unique_ptr<Node> rootNode, std::unique_ptr<GlobalParameterHolder> parameterSet)
    : root(rootNode.release()), pendingTime(0), rate(1), parameters(parameterSet.release()) {
    reset();
}

Network::Network(datacompile::Input& in) : stateMachines(in) {
    // Stands inside a member because it names the private _dispatcher.
    IMAGE_LAYOUT(Network, 32, (root, 0), (pendingTime, 4), (rate, 8), (stateMachines, 12), (parameters, 24),
                 (_dispatcher, 28));
    in.relocate(parameters);
    in.relocate(root);
    in.record(this);
}

Network::Network(Network const& source, datainstance::PointerTranslator& translator)
    : pendingTime(source.pendingTime), rate(source.rate) {
    parameters = cloneRef(source.parameters, translator);
    root = cloneRef(source.root, translator);
    // Rebuilds the list in the order of the source, which keeps nested machines ahead of those
    // around them.
    for (StateMachineNode const& machine : source.stateMachines) {
        if (StateMachineNode* const copy = cloneRef(&machine, translator)) {
            addStateMachine(*copy);
        }
    }
}

Network::~Network() {
    _Destructor();
    // The list links machines that the root owns, so it is emptied before they are deleted. The
    // parameters go last because nodes may refer to them.
    stateMachines.clear();
    delete root;
    delete parameters;
}

void Network::destroyMembers(datainstance::PointerTranslator& translator) {
    destroyRef(parameters, translator);
    // Machines leave the list as they go, so those that remain were no part of the tree.
    destroyRef(root, translator);
    while (StateMachineNode* machine = stateMachines.pop_front()) {
        destroyRef(machine, translator);
    }
}

void Network::reset() {
    if (root) {
        root->reset();
    }
    if (_dispatcher) {
        _dispatcher->restart();
    }
}

void Network::evaluate(Pose& pose, FiredEvents& events, std::span<std::byte> scratch) {
    // Taking the time out means that a second call without advance moves by 0. At a rate of 0.5,
    // two advances of 0.02 leave a step of 0.02. A step that isn't finite is dropped here as well
    // and doesn't spoil later ones.
    float const dt = std::exchange(pendingTime, 0);
    evaluationQueue.begin();
    if (root) {
        // Scripts set the rate, so the step may be anything.
        root->evaluate(&evaluationQueue, events, std::isfinite(dt) ? dt : 0);
    }
    evaluationQueue.resolve(pose, scratch);
}

void Network::addListener(Listener* listener, char const* eventName) {
    if (!_dispatcher) {
        _dispatcher = new EventDispatcher;
    }
    _dispatcher->add(listener, eventName);
}

void Network::removeListener(Listener* listener, char const* eventName) {
    if (_dispatcher) {
        _dispatcher->remove(listener, eventName);
    }
}

bool Network::dispatchEvents(FiredEvents const& events) {
    return !_dispatcher || _dispatcher->dispatch(events);
}

void Network::setState(char const* name) {
    for (StateMachineNode& machine : stateMachines) {
        machine.setState(name);
    }
}

bool Network::tryTransition(char const* name) {
    bool isPossible = false;
    // Every machine is asked before one is changed, so the answer describes the state at the time
    // of the call.
    for (StateMachineNode const& machine : stateMachines) {
        isPossible |= machine.canTransitionTo(name);
    }
    if (isPossible) {
        for (StateMachineNode& machine : stateMachines) {
            machine.tryTransition(name);
        }
    }
    return isPossible;
}

bool Network::addStateMachine(StateMachineNode& machine) {
    // A machine is linked only after it has accepted this network, so it can't enter the list
    // twice.
    if (machine.network == this || !machine.setNetwork(this)) {
        return false;
    }
    stateMachines.push_back(machine);
    return true;
}

void Network::_Destructor() {
    if (_dispatcher) {
        // A listener may destroy the network in the middle of a dispatch, so the dispatcher is
        // asked to go and not deleted outright. Clearing the pointer makes a second call harmless.
        std::exchange(_dispatcher, nullptr)->requestDeletion();
    }
}

} // namespace anim
