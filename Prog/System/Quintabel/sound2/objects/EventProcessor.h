#pragma once

#include "cstl/Singleton.h"
#include "sound2/MTSafeQueue.h"
#include "sound2/objects/ModifiedNode.h"

namespace sound2 {

/// Turns posted events into actions on nodes, voices and buses, and owns all that those leave behind.
///
/// A frame visits the sound objects by address, and each object's nodes by ascending id, so that what an
/// action passes down the tree reaches the nodes below in the same frame. All room is reserved in advance;
/// what doesn't fit is dropped. Any thread may post; the rest is for the updating thread, with a project
/// installed.
class EventProcessor : public cstl::Singleton<EventProcessor> {
public:
    static constexpr uint32_t maxEvents = 1024;
    static constexpr uint32_t maxActions = 1024;
    static constexpr uint32_t maxModifiedNodes = 4096;

    /// Stops all voices.
    ~EventProcessor();

    void post(SoundObject& object, SoundEvent const& event);
    void processEvents(uint32_t now);

private:
    using Instances = cstl::VectorFixArray<Action::Instance, maxActions>;

    struct EnqueuedEvent {
        WeakSoundObjectPtr object;
        uint32_t sequence;
        SoundEvent const* event;
    };

    void _takePostedEvents();
    void _appendActions(EnqueuedEvent const& posted, bool global, Instances& instances) const;
    void _admit(SoundObject& object);

    void _processObjects();
    void _processActions(SoundObject& object);
    void _createModifiedNodes(SoundObject& object);
    void _destroyModifiedNodes(SoundObject& object);
    void _processNode(ModifiedNode& node);
    bool _runNextAction(ModifiedNode& node);
    void _runOwnAction(ModifiedNode& node, Action::Instance instance);
    void _processBusActions();

    MTSafeQueue<EnqueuedEvent, maxEvents> _queue;
    std::atomic<uint32_t> _nextSequence = 1;

    /// The objects that have ever been posted on and were alive at the last update, by address. An update may
    /// meet a new one in each of its events.
    cstl::VectorFixArray<WeakSoundObjectPtr, SoundObject::maxObjects + maxEvents> _objects;

    ModifiedNode::Stores _nodeStores;
    FixedStore<ModifiedNode, maxModifiedNodes> _modifiedNodes{"Modified sound nodes"};

    // The rest lasts for one frame. Sorted vectors are consumed from the back.
    uint32_t _now = 0;
    cstl::VectorFixArray<EnqueuedEvent, maxEvents> _frameEvents;
    Instances _globalActions;
    Instances _localActions;      ///< the current object's, for particular nodes
    Instances _propagatedActions; ///< what the current node's ancestors pass down, the nearest one's last
    Instances _sortedPropagatedActions; ///< those that the current node has yet to run
};

} // namespace sound2
