#include "anim/Event.h"

#include "anim/UserData.h"
#include "anim/detail/OwnedText.h"
#include "datacompile/AutoRegister.h"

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

void Event::assign(std::string_view newName, std::span<TimeSeg const> newSegments) {
    auto* const copies = new TimeSeg[newSegments.size()];
    std::ranges::copy(newSegments, copies);
    delete[] std::exchange(segments, copies);
    delete[] std::exchange(name, detail::copyText(newName));
    segmentCount = static_cast<int32_t>(newSegments.size());
}

} // namespace anim
