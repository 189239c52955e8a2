#pragma once

#include "anim/StateMachineNode.h"

namespace anim {

class EventDispatcher;
class Listener;
struct GlobalParameterHolder;
struct Pose;

/// A tree of nodes with its parameters, and the player of that tree. One in an image can be played where it
/// lies; `datainstance::clone` gives an object a private one, without listeners. All networks are evaluated
/// on one thread, one at a time.
///
///     network.advance(dt);
///     network.evaluate(pose, events, scratch);
///     network.dispatchEvents(events);
///     events.clear();
///
/// `updatePose` in "anim/ext/PoseApplication.h" does the last three for an object made of scene nodes.
class Network {
public:
    /// The bytes of operations that one evaluation may push: enough for some machines that are mixing away
    /// from full lists of poses.
    static constexpr uint32_t queueCapacity = 16 * 1024;

    /// Either may be null. Resets the tree.
    explicit Network(std::unique_ptr<Node> rootNode);
    Network(std::unique_ptr<Node> rootNode, std::unique_ptr<GlobalParameterHolder> parameterSet);
    explicit Network(datacompile::Input& in);
    Network(Network const& source, datainstance::PointerTranslator& translator);
    Network(Network const&) = delete;
    Network& operator=(Network const&) = delete;
    ~Network();

    void destroyMembers(datainstance::PointerTranslator& translator);

    void reset();

    /// Only adds to the time that the next evaluation will use up.
    void advance(float dt) { pendingTime += rate * dt; }

    /// Moves the tree on and writes its pose. `scratch` holds the poses that are waiting to be blended; a
    /// single clip needs none. Without a root the pose stays as it is.
    void evaluate(Pose& pose, FiredEvents& events, std::span<std::byte> scratch);

    /// A null name stands for every event. Listeners are not owned.
    void addListener(Listener* listener, char const* eventName = nullptr);
    void removeListener(Listener* listener, char const* eventName = nullptr);

    /// Tells the listeners what `evaluate` collected. False when one of them has destroyed the network or
    /// unloaded its image: the caller must then touch neither it nor the object that owned it.
    bool dispatchEvents(FiredEvents const& events);

    /// Puts every machine that has such a state into it, without a mix. Null names no state.
    void setState(char const* name);

    /// Starts a transition to the state in every machine that can take one now; false when none can.
    bool tryTransition(char const* name);

    /// Lists a machine of the tree. False when it belongs to a network already.
    bool addStateMachine(StateMachineNode& machine);

    /// Image hook.
    void _Destructor();

    /// May be null.
    Node* root;
    float pendingTime;
    float rate;
    /// They belong to the tree. A nested machine comes before the one around it.
    cstl::ExclusiveBidirectionalList<StateMachineNode> stateMachines;
    /// May be null.
    GlobalParameterHolder* parameters;

private:
    /// Made for the first listener.
    EventDispatcher* _dispatcher = nullptr;
};

} // namespace anim
