/*
 * Decides whether a state machine may take a transition, by looking up the transition's condition
 * among the network's unsigned parameters on each call. Only a parameter that exists and holds 0
 * blocks it.
 */
#include "anim/ParameterTransitionConditionChecker.h"

#include "anim/GlobalParameterHolder.h"
#include "anim/Network.h"
#include "datacompile/AutoRegister.h"
#include "ovs/Log.h"

DATACOMPILE_REGISTER(anim::ParameterTransitionConditionChecker);

namespace anim {
namespace {

constexpr char const* logChannel = "AnimGraphNode";

} // namespace

ParameterTransitionConditionChecker::ParameterTransitionConditionChecker(datacompile::Input& in)
    : TransitionConditionChecker(in) {
    in.record(this);
}

bool ParameterTransitionConditionChecker::check(StateMachineNode const& machine,
                                                Transition const& transition) const {
    // Without a condition, or a network to look it up in, the transition is allowed and nothing is
    // logged.
    if (!transition.condition || !machine.network) {
        return true;
    }
    if (GlobalParameterHolder const* const parameters = machine.network->parameters) {
        uint32_t const index = parameters->uints.indexOf(transition.condition);
        // notFound is 0xFFFFFFFF, which is below no 32-bit count, so a missing name falls through
        // to the warning.
        if (index < parameters->uints.count) {
            return parameters->uints.valueAt(index) != 0;
        }
    }
    OVS_LOG_WARNING(logChannel) << "Transition to state " << transition.target->name
                                << " is marked as conditional";
    OVS_LOG_WARNING(logChannel) << "with conditional variable " << transition.condition
                                << ", but network has no such unsigned int param";
    return true;
}

} // namespace anim
