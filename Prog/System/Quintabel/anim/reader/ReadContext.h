#pragma once

#include "anim/ClipSet.h"
#include "anim/StateMachineNode.h"

namespace anim {

/// What a description is read for. The clips and the mapping must outlive the network.
struct ReadContext {
    ClipSet const& clipSet;
    /// From the set's order to the target's; null is the identity.
    NodeMapping const* nodeMapping;
    /// Of the target.
    uint32_t boneCount;
    uint32_t customChannelCount;
    /// For every state machine.
    uint32_t recordCapacity = StateMachineNode::defaultRecordCapacity;
    uint32_t operationQueueCapacity = StateMachineNode::defaultOperationQueueCapacity;
    uint32_t eventCapacity = StateMachineNode::defaultEventCapacity;
};

} // namespace anim
