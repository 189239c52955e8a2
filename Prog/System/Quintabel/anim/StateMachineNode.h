#pragma once

#include "anim/Accessor.h"
#include "anim/BlendNodeList.h"
#include "anim/State.h"

namespace anim {

class Network;
class TransitionConditionChecker;

/// Plays one of its named states, and moves between them by their transitions. Names compare byte by byte,
/// and null names no state.
class StateMachineNode final : public Node, public cstl::ExclusiveBidirectionalList<StateMachineNode>::Item {
public:
    /// What a machine gets unless its author asks for something else.
    static constexpr uint32_t defaultRecordCapacity = 10;
    static constexpr uint32_t defaultOperationQueueCapacity = 1024;
    static constexpr uint32_t defaultEventCapacity = 10;

    /// The capacities are for freezing poses: how many are kept, and the room for each while it is taken.
    explicit StateMachineNode(uint32_t recordCapacity = defaultRecordCapacity,
                              uint32_t queueCapacity = defaultOperationQueueCapacity,
                              uint32_t initialEventCapacity = defaultEventCapacity);
    explicit StateMachineNode(datacompile::Input& in);
    StateMachineNode(StateMachineNode const& source, datainstance::PointerTranslator& translator);
    ~StateMachineNode() override;

    /// `node` may be null. The first state becomes current and initial. A name that is taken is logged, and
    /// gives null.
    State* addState(char const* name, std::unique_ptr<Node> node);
    /// The same for a name that is known to be free.
    State& appendState(char const* name, std::unique_ptr<Node> node);

    /// An empty `eventName` gates nothing, and `condition` may be null. There is no mixing into a state
    /// without a node.
    void addTransition(State& source, char const* eventName, State& target, Accessor<float> mixTime,
                       bool autoTransition, char const* condition);

    bool setInitialState(char const* name);

    /// The machine owns the new checker, which may be null. The old one becomes the caller's.
    void setConditionChecker(TransitionConditionChecker* checker);

    /// Null frees the machine of its network. A second network is logged and refused.
    bool setNetwork(Network* owner);

    State* findState(char const* name) const;
    /// "NULL" when there is none.
    char const* currentStateName() const;

    /// Jumps there without a mix and without exit events. False when there is no such state.
    bool setState(char const* name);

    /// Both look only at the first enabled transition from the current state to the named one.
    bool canTransitionTo(char const* name) const;
    void tryTransition(char const* name);

    void startTransition(Transition& transition);

    rtti::TypeId typeId() const override { return rtti::typeId<StateMachineNode>; }
    Node* clone(datainstance::PointerTranslator& translator) const override;
    void destroyMembers(datainstance::PointerTranslator& translator) override;
    void reset() override;
    void evaluate(OperationQueue* queue, FiredEvents& events, float dt) override;
    void accept(NodeVisitor& visitor) override;

    /// Image hook.
    bool _Validator() const;

    cstl::ExclusiveBidirectionalList<State> states;
    /// Null only while there are no states.
    State* initialState;
    State* currentState;
    /// The mix that is running, or null.
    Transition* activeTransition;
    Network* network;
    /// Null allows every transition. An instance shares that of its source.
    TransitionConditionChecker* conditionChecker;
    BlendNodeList sourceOperations;
    /// Grows to the most events seen in one evaluation.
    uint32_t eventCapacity;
    uint32_t operationQueueCapacity;

private:
    void _forEachChild(ChildAction const& action) const override;
    bool _canListChildren() const override { return states._Validator(); }

    void _enter(State& state);
    void _jumpTo(State& state);
    bool _isAllowed(Transition const& transition) const;
    Transition* _findAllowedTransition(char const* targetName) const;
    void _evaluateCurrentState(OperationQueue* queue, FiredEvents& events, float dt);
    void _takeAutomaticTransition(FiredEvents& events);
    void _recordOutgoingPose();
};

IMAGE_LAYOUT(StateMachineNode, 64, (states, 12), (initialState, 24), (currentState, 28),
             (activeTransition, 32), (network, 36), (conditionChecker, 40), (sourceOperations, 44),
             (eventCapacity, 56), (operationQueueCapacity, 60));

} // namespace anim
