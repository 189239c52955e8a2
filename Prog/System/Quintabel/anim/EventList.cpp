/*
 * Holds the events of one owner as a counted array, which is either allocated here or lies inside
 * a loaded image, and finds an event in it by name with a linear search.
 */
#include "anim/EventList.h"

#include "datacompile/AutoRegister.h"
#include "ovs/Log.h"

DATACOMPILE_REGISTER(anim::EventList);

namespace anim {

EventList::EventList(int32_t eventCount) : count(eventCount), events(new Event[eventCount]) {}

EventList::EventList(char const* name, TimeSeg const& segment) : EventList(1) {
    events->assign(name, {&segment, 1});
}

EventList::EventList(datacompile::Input& in) {
    // The fields are read before this constructor sets them: they are what the image stored. A
    // mismatch is only logged, and loading goes on.
    if (count == 0 && events) {
        OVS_LOG_ERROR("anim::EventList")
            << "Saving EventList that has no events but has non-NULL pointer is illegal";
    }
    in.relocateArray(events, count);
    in.record(this);
}

EventList::~EventList() {
    delete[] events;
}

Event* EventList::find(std::string_view name) const {
    Event* const found = std::ranges::find(*this, name, &Event::nameView);
    return found != end() ? found : nullptr;
}

} // namespace anim
