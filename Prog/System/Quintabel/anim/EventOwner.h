#pragma once

#include "anim/EventList.h"

#include <memory>

namespace anim {

class FiredEvents;

/// Base of whatever has events: clips, some nodes, and states. One that was built at run time owns its list;
/// an instance shares that of its source.
class EventOwner {
public:
    explicit EventOwner(std::unique_ptr<EventList> list = nullptr)
        : eventList(list.release()), fired(0), isFresh(0) {}
    explicit EventOwner(datacompile::Input& in);
    EventOwner(EventOwner const&) = delete;
    EventOwner& operator=(EventOwner const&) = delete;
    virtual ~EventOwner();

    void setEventList(std::unique_ptr<EventList> list);

    /// Adds the events that a step touches, in the order of the list and, when looping, once for each turn.
    /// `from` and `to` count from the start of `range`, in either direction, before wrapping or clamping.
    /// When they are equal, what is running there goes on.
    void collectEvents(FiredEvents& events, TimeSeg const& range, float from, float to, bool isLooping) const;

    /// These three take the range to be 0 to 1; `flags` are `PlaybackFlags`. Entry events come only once in
    /// the owner's life.
    void collectEntryEvents(FiredEvents& events, uint32_t flags = 0);
    void collectExitEvents(FiredEvents& events, uint32_t flags = 0) const;
    void collectSpanningEvents(FiredEvents& events) const;

    /// May be null.
    EventList* eventList;
    /// Whether the entry events have been collected.
    uint16_t fired;
    /// Of a state: it has been entered, and not been evaluated since.
    uint16_t isFresh;

private:
    void _collectAtEnd(FiredEvents& events, bool isAtStart) const;
};

IMAGE_LAYOUT(EventOwner, 12, (eventList, 4), (fired, 8), (isFresh, 10));

} // namespace anim
