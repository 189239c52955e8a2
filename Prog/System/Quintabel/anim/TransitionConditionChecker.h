#pragma once

#include "cstl/ImageLayout.h"
#include "cstl/TypeId.h"

namespace anim {

class StateMachineNode;
class Transition;

/// Judges the transitions of a machine that carry a condition. All instances of the machine share it.
class TransitionConditionChecker {
public:
    TransitionConditionChecker(TransitionConditionChecker const&) = delete;
    TransitionConditionChecker& operator=(TransitionConditionChecker const&) = delete;
    virtual ~TransitionConditionChecker() = default;

    virtual rtti::TypeId typeId() const = 0;

    /// Whether the transition may be taken.
    virtual bool check(StateMachineNode const& machine, Transition const& transition) const = 0;

    /// Called for each conditional transition when the checker is put into a machine, and when it is
    /// replaced.
    virtual void attachTransition(StateMachineNode&, Transition&) {}
    virtual void detachTransition(StateMachineNode&, Transition&) {}

protected:
    TransitionConditionChecker() = default;
    explicit TransitionConditionChecker(datacompile::Input& in);
};

IMAGE_LAYOUT(TransitionConditionChecker, 4);

} // namespace anim
