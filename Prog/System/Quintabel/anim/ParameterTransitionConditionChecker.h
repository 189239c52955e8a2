#pragma once

#include "anim/TransitionConditionChecker.h"

namespace anim {

/// Takes a condition for the name of an unsigned parameter of the machine's network, and refuses while that
/// is 0. A missing parameter is logged, and allows.
class ParameterTransitionConditionChecker final : public TransitionConditionChecker {
public:
    ParameterTransitionConditionChecker() = default;
    explicit ParameterTransitionConditionChecker(datacompile::Input& in);

    rtti::TypeId typeId() const override { return rtti::typeId<ParameterTransitionConditionChecker>; }
    bool check(StateMachineNode const& machine, Transition const& transition) const override;
};

IMAGE_LAYOUT(ParameterTransitionConditionChecker, 4);

} // namespace anim
