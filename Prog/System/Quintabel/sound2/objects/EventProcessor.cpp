/*
 * Turns posted events into actions and runs them, on the nodes of the sound objects first and on
 * the buses last. An event's global actions are offered to every admitted object, its local ones
 * only to its own. Within an object the nodes take their turns by rising id, parents before
 * children, and an action that has run at a node may be passed down to later nodes of its subtree.
 * Most lists are sorted in reverse and consumed from the back, so a sort order must fit the walk
 * that empties the list.
 */
#include "sound2/objects/EventProcessor.h"

#include "sound2/core/AudioBusInstance.h"
#include "sound2/data/SoundProject.h"

#include <ranges>

namespace sound2 {
namespace {

using Instance = Action::Instance;

Action const& actionOf(Instance const& instance) {
    return SoundProject::current()->actions[instance.actionId];
}

void runOnBus(Action const& action, AudioBusInstance& bus) {
    switch (action.kind()) {
    case Action::SetVolume:
        bus.setVolume(action.decodedValue(Action::volumeLimit));
        break;
    case Action::ResetVolume:
    case Action::ResetVolumeAllExcept:
        bus.resetVolume();
        break;
    case Action::EnableBypass:
    case Action::DisableBypass:
        for (uint32_t slot = 0; slot < AudioBus::effectSlotCount; ++slot) {
            // Each bit of `value` picks a slot: 5 is binary 101 and picks slots 0 and 2.
            if (action.value >> slot & 1) {
                bus.setEffectBypass(slot, action.kind() == Action::EnableBypass);
            }
        }
        break;
    default:
        break;
    }
}

} // namespace

EventProcessor::~EventProcessor() {
    for (WeakSoundObjectPtr const& object : _objects) {
        _destroyModifiedNodes(*object.get());
    }
}

void EventProcessor::post(SoundObject& object, SoundEvent const& event) {
    _queue.tryPush({&object, _nextSequence++, &event});
}

void EventProcessor::processEvents(uint32_t now) {
    // Set first because the steps below read it. The global actions stay in their list until the
    // next call, so the buses can still go through them after the objects.
    _now = now;
    _takePostedEvents();
    _processObjects();
    _processBusActions();
}

void EventProcessor::_takePostedEvents() {
    _globalActions.clear();
    // Events that don't fit stay in the queue for the next call.
    while (!_frameEvents.full()) {
        std::optional<EnqueuedEvent> posted = _queue.tryPop();
        if (!posted) {
            break;
        }
        _appendActions(*posted, /*global=*/true, _globalActions);
        _admit(*posted->object.get());
        _frameEvents.push_back(std::move(*posted));
    }
    std::ranges::sort(_globalActions, Instance::byNodeIDAndTimestampAndActionIDLatestFirst);
    // Leaves the lowest object address at the back, with its oldest event last of all, to match
    // the rising walk in `_processObjects`.
    std::ranges::sort(_frameEvents, std::greater(), [](EnqueuedEvent const& posted) {
        return std::pair(posted.object.get(), posted.sequence);
    });
}

void EventProcessor::_appendActions(EnqueuedEvent const& posted, bool global, Instances& instances) const {
    for (uint16_t id = posted.event->actionsBegin; id < posted.event->actionsEnd; ++id) {
        Action const& action = SoundProject::current()->actions[id];
        if (action.isGlobal() == global) {
            // One for all nodes that has to wait does so at the first, whose turn comes before the others'.
            bool const waitsForAll = action.instanceNodeId() == 0 && action.delayMax > 0;
            uint16_t const nodeId = waitsForAll ? SoundProject::firstNodeId : action.instanceNodeId();
            instances.push_back({_now, posted.sequence, nodeId, id});
        }
    }
}

// Keeps `_objects` sorted by address and free of duplicates, which the search here and the
// matching of events in `_processObjects` both need.
void EventProcessor::_admit(SoundObject& object) {
    WeakSoundObjectPtr* const place =
        std::ranges::lower_bound(_objects, &object, {}, &WeakSoundObjectPtr::get);
    if (place == _objects.end() || place->get() != &object) {
        _objects.insert(place, &object);
    }
}

void EventProcessor::_processObjects() {
    for (WeakSoundObjectPtr* entry = _objects.begin(); entry != _objects.end();) {
        // Drops what the previous object left over, such as local actions aimed at buses.
        _localActions.clear();
        for (; !_frameEvents.empty() && _frameEvents.back().object.get() == entry->get();
             _frameEvents.pop_back()) {
            _appendActions(_frameEvents.back(), /*global=*/false, _localActions);
        }
        // The object's events are off the list by now, even if it is gone; otherwise they would
        // block those of the next object.
        if (SoundObjectPtr const object = entry->lock()) {
            _processActions(*object);
            ++entry;
        } else {
            _destroyModifiedNodes(*entry->get());
            entry = _objects.erase(entry);
        }
    }
}

void EventProcessor::_processActions(SoundObject& object) {
    std::ranges::copy(_globalActions, std::back_inserter(_localActions));
    std::ranges::sort(_localActions, Instance::byNodeIDAndTimestampAndActionIDLatestFirst);
    _propagatedActions.clear();
    // Actions for all nodes have id 0 and so sit at the back. They enter the passed-down list
    // first and stay there for the object's whole turn.
    for (; !_localActions.empty() && _localActions.back().nodeId == 0; _localActions.pop_back()) {
        _propagatedActions.push_back(_localActions.back());
    }
    _createModifiedNodes(object);

    ModifiedNode const* previous = nullptr;
    for (ModifiedNode& node : object._modifiedNodes) {
        node.beginTurn(std::exchange(previous, &node));
        _processNode(node);
        node.endTurn(_now);
    }
}

// Gives the object a modified node for each node that an action of this frame aims at.
void EventProcessor::_createModifiedNodes(SoundObject& object) {
    auto& nodes = object._modifiedNodes;
    ModifiedNode* following = nodes.first();
    for (Instance const& instance : _localActions | std::views::reverse) {
        if (instance.nodeId > SoundProject::current()->nodes.size()) {
            break; // The rest are for buses or, in a project without nodes, for all of none.
        }
        while (following && following->id() < instance.nodeId) {
            following = nodes.next(*following);
        }
        if (following && following->id() == instance.nodeId) {
            continue;
        }
        AudioNode& audioNode = SoundProject::current()->node(instance.nodeId);
        if (ModifiedNode* const node = _modifiedNodes.create(audioNode, object, _nodeStores)) {
            // `following` becomes the new node, so another action for the same id finds it and
            // makes no second one.
            nodes.insertBefore(std::exchange(following, node), *node);
        }
    }
}

void EventProcessor::_destroyModifiedNodes(SoundObject& object) {
    while (ModifiedNode* const node = object._modifiedNodes.pop_front()) {
        _modifiedNodes.destroy(node);
    }
}

void EventProcessor::_processNode(ModifiedNode& node) {
    // What is left for lower ids was meant for nodes that there was no room to make.
    while (!_localActions.empty() && _localActions.back().nodeId < node.id()) {
        _localActions.pop_back();
    }
    // A subtree ends before `childrenEnd`: if that is 9 for node 4, its actions can reach nodes 5
    // to 8 and are dropped at 9. Testing from the back is enough, since the nearest ancestor's
    // actions come last and subtrees are nested.
    auto const isFromAnotherSubtree = [&](Instance const& instance) {
        return instance.nodeId != 0 &&
               SoundProject::current()->node(instance.nodeId).childrenEnd <= node.id();
    };
    while (!_propagatedActions.empty() && isFromAnotherSubtree(_propagatedActions.back())) {
        _propagatedActions.pop_back();
    }

    // A copy, since later nodes need the list too. What this node itself passes down joins only
    // the original, so the node doesn't run it twice. The copy starts empty each time, because the
    // loop below stops only when it is drained.
    std::ranges::copy(_propagatedActions, std::back_inserter(_sortedPropagatedActions));
    std::ranges::sort(_sortedPropagatedActions,
                      [](Instance const& a, Instance const& b) { return b.runsBefore(a); });
    while (_runNextAction(node)) {
    }
}

// Looks at all four sources anew each time, because running an action may pause, resume or add to the delayed
// ones.
bool EventProcessor::_runNextAction(ModifiedNode& node) {
    bool const hasLocal = !_localActions.empty() && _localActions.back().nodeId == node.id();
    Instance const* const local = hasLocal ? &_localActions.back() : nullptr;
    Instance const* const propagated =
        _sortedPropagatedActions.empty() ? nullptr : &_sortedPropagatedActions.back();
    std::optional<Instance> const normal = node.normalActions.peekDue(_now);
    std::optional<Instance> const resume = node.resumeActions.peekDue(_now);

    Instance const* next = nullptr;
    // On a full tie the candidate named first wins, since only one that runs strictly before it
    // takes its place.
    for (Instance const* candidate :
         {propagated, resume ? &*resume : nullptr, normal ? &*normal : nullptr, local}) {
        next = candidate && (!next || candidate->runsBefore(*next)) ? candidate : next;
    }
    if (!next) {
        return false;
    }

    // Copied because the pops below may destroy what `next` points to.
    Instance const instance = *next;
    if (next == propagated) {
        _sortedPropagatedActions.pop_back();
        node.run(instance.actionId, _now);
    } else if (next != local) {
        (normal && next == &*normal ? node.normalActions : node.resumeActions).popDue();
        _runOwnAction(node, instance);
    } else {
        _localActions.pop_back();
        // Drawn once, when the action first comes up at its node; one that returns from waiting
        // isn't delayed again.
        if (uint32_t const delay = actionOf(instance).drawDelay()) {
            node.schedule(instance, delay, _now);
        } else {
            _runOwnAction(node, instance);
        }
    }
    return true;
}

void EventProcessor::_runOwnAction(ModifiedNode& node, Instance instance) {
    bool const goesOn = node.run(instance.actionId, _now);
    // An action for all nodes that waited at the first node carries id 1 until here. With its 0
    // back it goes to the later nodes as well, whatever `run` returned.
    instance.nodeId = actionOf(instance).instanceNodeId();
    if (instance.nodeId == 0) {
        // In front, since what the nearest ancestor passes down comes last.
        _propagatedActions.insert(_propagatedActions.begin(), instance);
    } else if (goesOn) {
        _propagatedActions.push_back(instance);
    }
}

// Buses have nowhere to keep an action, so one that draws a delay is dropped.
void EventProcessor::_processBusActions() {
    // In reverse, so the oldest comes first for each bus and the volume posted last stands.
    for (Instance const& instance : _globalActions | std::views::reverse) {
        if (instance.nodeId >= Action::firstBusId && actionOf(instance).drawDelay() == 0) {
            if (AudioBusInstance* const bus = AudioBusInstance::find(instance.nodeId - Action::firstBusId)) {
                runOnBus(actionOf(instance), *bus);
            }
        }
    }
}

} // namespace sound2
