/*
 * Relocates the events of an image; for others it keeps copies of the name and segments, which
 * `assign` replaces and the destructor frees.
 */
#include "anim/Event.h"

#include "anim/UserData.h"
#include "datacompile/AutoRegister.h"
#include "mem/Malloc.h"

#include <utility>

DATACOMPILE_REGISTER(anim::Event);
DATACOMPILE_REGISTER(anim::TimeSeg);

namespace anim {

Event::Event() : name(nullptr), segmentCount(0), segments(nullptr), userData(nullptr) {}

Event::Event(datacompile::Input& in) {
    in.relocateString(name);
    in.relocateArray(segments, segmentCount);
    in.relocate(userData);
    in.record(this);
}

Event::~Event() {
    delete[] segments;
    delete[] name;
}

void Event::assign(char const* newName, std::span<TimeSeg const> newSegments) {
    // Each copy is made before the array it replaces is freed, so the arguments may point at this
    // event's own name and segments.
    auto* const copies = new TimeSeg[newSegments.size()];
    std::ranges::copy(newSegments, copies);
    delete[] std::exchange(segments, copies);
    delete[] std::exchange(name, newName ? ovsStrdupNew(newName) : nullptr);
    segmentCount = static_cast<int32_t>(newSegments.size());
}

} // namespace anim
