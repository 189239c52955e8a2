/*
 * Compares the events of each dispatch with those still active, and tells listeners which have
 * started, continue or ended. `dispatch` clears the seen marks, lets `_markSeen` match each fired
 * event by name, reports its phase, and finally ends what stayed unseen. Listeners may add
 * subscriptions or request deletion in the middle of this, so a use scope spans the whole
 * dispatch.
 */
#include "anim/EventDispatcher.h"

namespace anim {

EventDispatcher::~EventDispatcher() {
    while (Subscription* const subscription = _subscriptions.first()) {
        delete subscription;
    }
}

void EventDispatcher::add(Listener* listener, char const* eventName) {
    if (listener) {
        _subscriptions.push_back(*new Subscription(listener, eventName, isInUse()));
    }
}

void EventDispatcher::remove(Listener* listener, char const* eventName) {
    if (eventName) {
        delete _find(listener, eventName);
        return;
    }
    // Backwards, so that a removal doesn't make a repeated addition the first of its name.
    for (Subscription* next = _subscriptions.last(); next;) {
        Subscription* const subscription = std::exchange(next, _subscriptions.previous(*next));
        // After additions under A, B and A, the last A is not the first of its name and stays,
        // while B and the first A go.
        if (subscription == _find(listener, subscription->eventName)) {
            delete subscription;
        }
    }
}

void EventDispatcher::restart() {
    for (ActiveEvent& active : _active) {
        // Nobody is told yet. The next dispatch reports the end, and a new start for a name that
        // it brings again.
        active.isOver = true;
    }
}

bool EventDispatcher::dispatch(FiredEvents const& events) {
    UseScope const inUse(*this);
    for (Subscription& subscription : _subscriptions) {
        subscription.isNew = false;
    }
    for (ActiveEvent& active : _active) {
        active.seen = false;
    }
    for (uint32_t i = 0; !isDeletionRequested() && i < events.count(); ++i) {
        FiredEvent const& fired = events.entries()[i];
        EventPhase const phase = _markSeen(fired);
        _notify(*fired.event, phase);
    }
    _endUnseenEvents();
    // Read while the use scope still stands, as the dispatcher may be gone once that closes.
    return !isDeletionRequested();
}

EventDispatcher::Subscription* EventDispatcher::_find(Listener const* listener,
                                                      str::Prop const& eventName) const {
    for (Subscription& subscription : _subscriptions) {
        if (subscription.listener == listener && subscription.eventName == eventName) {
            return &subscription;
        }
    }
    return nullptr;
}

EventPhase EventDispatcher::_markSeen(FiredEvent const& fired) {
    for (ActiveEvent& active : _active) {
        if (active.event->nameView() != fired.event->nameView()) {
            continue;
        }
        // Only the first event of a name in a dispatch can begin another play; a second one counts
        // as continuing.
        bool const isAnother = !active.seen && (fired.isNew || active.isOver);
        Event const* const previous = active.event;
        // The slot is renewed before a listener is called, so a `restart` from one of them marks
        // the new play.
        active = {isAnother ? fired.event : previous, true};
        if (!isAnother) {
            return EventPhase::Continuing;
        }
        _notify(*previous, EventPhase::Ended);
        return EventPhase::Started;
    }
    _active.push_back({fired.event, true});
    return EventPhase::Started;
}

void EventDispatcher::_endUnseenEvents() {
    for (uint32_t i = 0; i < _active.size(); ++i) {
        if (!_active[i].seen) {
            _notify(*_active[i].event, EventPhase::Ended);
        }
    }
    // Removal waits until the listeners have been told. The index stays put after it, since
    // another entry may have moved into the gap.
    for (uint32_t i = 0; i < _active.size();) {
        if (_active[i].seen) {
            ++i;
        } else {
            _active.eraseUnordered(&_active[i]);
        }
    }
}

void EventDispatcher::_notify(Event const& event, EventPhase phase) {
    // Listeners for every event are called first, then those for this name, each group in the
    // order of the list.
    for (bool const byName : {false, true}) {
        for (Subscription const& subscription : _subscriptions) {
            if (isDeletionRequested()) {
                return;
            }
            str::Prop const& wanted = subscription.eventName;
            bool const concerns =
                byName ? !wanted.isNull() && wanted.view() == event.nameView() : wanted.isNull();
            if (concerns && !subscription.isNew) {
                subscription.listener->onEvent(event, phase);
            }
        }
    }
}

} // namespace anim
