#pragma once

#include "anim/Event.h"

namespace anim {

/// The events of one clip, node or state. Outside an image it owns them.
struct EventList {
    /// Blank events, for the caller to assign.
    explicit EventList(int32_t eventCount);
    /// One event with one segment.
    EventList(char const* name, TimeSeg const& segment);
    explicit EventList(datacompile::Input& in);
    EventList(EventList const&) = delete;
    EventList& operator=(EventList const&) = delete;
    ~EventList();

    Event* begin() const { return events; }
    Event* end() const { return events + count; }

    /// The first of exactly this name, or null.
    Event* find(std::string_view name) const;

    int32_t count;
    Event* events;
};

IMAGE_LAYOUT(EventList, 8, (count, 0), (events, 4));

} // namespace anim
