#pragma once

#include "cstl/ExclusiveBidirectionalList.h"

namespace datainstance {
class PointerTranslator;
}

namespace anim {

class FiredEvents;
class OperationQueue;
class State;
struct BlendNodeList;

/// A way from the state that owns it to another of the same machine, taken at once.
class Transition : public cstl::ExclusiveBidirectionalList<Transition>::Item {
public:
    /// Copies the texts. `conditionName` may be null.
    Transition(char const* gateEvent, State& targetState, bool isAutomatic, char const* conditionName);
    explicit Transition(datacompile::Input& in);
    Transition(Transition const& source, datainstance::PointerTranslator& translator);
    Transition(Transition const&) = delete;
    Transition& operator=(Transition const&) = delete;
    virtual ~Transition();

    virtual Transition* clone(datainstance::PointerTranslator& translator) const;
    virtual void destroyMembers(datainstance::PointerTranslator& translator);

    bool isGated() const { return eventName[0] != '\0'; }

    /// Restarts the target's node.
    virtual void begin();

    /// While this holds, the machine evaluates the transition instead of its current state.
    bool isRunning() const { return !(elapsed() >= mixTime()); }
    virtual void evaluate(BlendNodeList&, OperationQueue*, FiredEvents&, float) {}
    virtual float mixTime() const { return 0; }
    virtual float elapsed() const { return 0; }

    /// For validating an image: whether it can stand in this state's list.
    virtual bool canLeave(State const&) const { return target && eventName; }

    /// Whether it may be taken now, as far as its event goes.
    uint8_t enabled;
    /// Taken as soon as it is enabled and allowed; otherwise only on request.
    uint8_t autoTransition;
    State* target;
    /// Unless it is empty, only an evaluation that collects this event enables the transition.
    char const* eventName;
    /// For the machine's condition checker; null when there is no condition.
    char const* condition;
    void const* reserved;
};

IMAGE_LAYOUT(Transition, 32, (enabled, 12), (autoTransition, 13), (target, 16), (eventName, 20),
             (condition, 24), (reserved, 28));

} // namespace anim
