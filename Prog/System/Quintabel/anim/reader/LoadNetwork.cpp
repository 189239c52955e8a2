/*
 * Gives a network either by reading a description or, without a path, by building a state machine
 * straight from the clip set. The built one has a state for each clip that could be added, and
 * transitions that lead to these from one another and from the initial state.
 */
#include "anim/reader/LoadNetwork.h"

#include "anim/AnimationNode.h"
#include "anim/SingleFrameNode.h"
#include "anim/reader/DescriptionText.h"
#include "anim/reader/NetworkReader.h"
#include "cstl/Singleton.h"
#include "ovs/Log.h"

namespace anim {
namespace {

/// Each pair of clips takes a transition.
constexpr size_t maxDefaultClips = 512;

} // namespace

std::unique_ptr<Network> loadNetwork(char const* path, ClipSet const& clipSet, NodeMapping const* nodeMapping,
                                     uint32_t boneCount, uint32_t customChannelCount) {
    if (!path || *path == '\0') {
        return createDefaultNetwork(clipSet, nodeMapping);
    }
    ReadContext const context{clipSet, nodeMapping, boneCount, customChannelCount};
    NetworkReader* const shared = cstl::Singleton<NetworkReader>::instance();
    // The temporary reader knows just the built-in node types.
    return shared ? shared->load(path, context) : NetworkReader().load(path, context);
}

std::unique_ptr<Network> createDefaultNetwork(ClipSet const& clipSet, NodeMapping const* nodeMapping) {
    if (clipSet.clips().empty()) {
        return nullptr;
    }
    if (clipSet.clips().size() > maxDefaultClips) {
        OVS_LOG_ERROR(xml::readerLogModule) << "too many clips for the default network";
        return nullptr;
    }
    auto tree = std::make_unique<StateMachineNode>();
    StateMachineNode& machine = *tree;
    State& initial = *machine.addState(
        "initialState", std::make_unique<SingleFrameNode>(clipSet.clips().front().clip, nodeMapping, 0));

    // States are collected first, because a transition needs both its ends to exist. The pointers
    // rely on states staying in place while others are added.
    std::vector<State*> clipStates;
    for (ClipSet::Entry const& entry : clipSet.clips()) {
        auto node = std::make_unique<AnimationNode>(entry.clip, nodeMapping);
        node->setEventList(std::make_unique<EventList>("end", TimeSeg{node->range().end, node->range().end}));
        // An entry that gets no state is left out of the transitions too.
        if (State* const state = machine.addState(entry.name, std::move(node))) {
            clipStates.push_back(state);
        }
    }
    for (State* const state : clipStates) {
        // The target may be the state itself, so a clip can be started again. For 512 clips this
        // makes 262144 transitions, plus 512 from the initial state.
        for (State* const target : clipStates) {
            machine.addTransition(*state, "", *target, 0, false, nullptr);
        }
        machine.addTransition(initial, "", *state, 0, false, nullptr);
    }

    // Moving the tree changes its owner but not its address, so the reference to the machine still
    // holds.
    auto network = std::make_unique<Network>(std::move(tree));
    network->addStateMachine(machine);
    return network;
}

} // namespace anim
