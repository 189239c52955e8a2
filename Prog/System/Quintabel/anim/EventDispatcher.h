#pragma once

#include "anim/FiredEvents.h"
#include "anim/Listener.h"
#include "cstl/DeferredDeletion.h"
#include "cstl/SafeExclusiveBDList.h"
#include "cstl/VectorFixArray.h"
#include "str/Prop.h"

namespace anim {

/// Turns the events of successive evaluations into phases, and tells one network's listeners. It is made
/// with `new`, and its network ends it with `requestDeletion`.
class EventDispatcher final : public cstl::DeferredDeletion {
public:
    /// Names beyond these are reported as started by every dispatch.
    static constexpr uint32_t maxActiveEvents = 32;

    /// A null name stands for every event. Each addition is called separately, and one that a listener makes
    /// only from the next dispatch on.
    void add(Listener* listener, char const* eventName);

    /// Takes back one addition under this name or, for null, one under each name and one for every event.
    void remove(Listener* listener, char const* eventName);

    /// The active events are over. Those that the next dispatch brings again have started anew.
    void restart();

    /// False when a listener had the dispatcher deleted. The events may have gone with the network, so those
    /// that were still to come are dropped.
    bool dispatch(FiredEvents const& events);

private:
    struct Subscription : cstl::SafeExclusiveBDList<Subscription>::Item {
        Subscription(Listener* listener, char const* eventName, bool isNew)
            : listener(listener), eventName(eventName), isNew(isNew) {}

        Listener* listener;
        str::Prop eventName;
        /// Added during the present dispatch.
        bool isNew;
    };

    struct ActiveEvent {
        Event const* event;
        bool seen;
        bool isOver = false;
    };

    ~EventDispatcher() override;

    Subscription* _find(Listener const* listener, str::Prop const& eventName) const;
    /// Ends the event first if another play of it was active.
    EventPhase _markSeen(FiredEvent const& fired);
    void _endUnseenEvents();
    void _notify(Event const& event, EventPhase phase);

    cstl::SafeExclusiveBDList<Subscription> _subscriptions;
    cstl::VectorFixArray<ActiveEvent, maxActiveEvents> _active;
};

} // namespace anim
