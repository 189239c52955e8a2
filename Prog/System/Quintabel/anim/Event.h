#pragma once

#include "cstl/ImageLayout.h"

#include <cstdint>
#include <span>
#include <string_view>

namespace anim {

class UserData;

/// A stretch of clip time in seconds. In a state, 0 stands for entering it and 1 for leaving it.
struct TimeSeg {
    float length() const { return end - start; }

    float start;
    float end;
};

IMAGE_LAYOUT(TimeSeg, 8);

/// A named happening and the times at which it lasts. Outside an image it owns its name and segments.
struct Event {
    Event();
    explicit Event(datacompile::Input& in);
    Event(Event const&) = delete;
    Event& operator=(Event const&) = delete;
    ~Event();

    /// For an event that is not in an image.
    void assign(char const* newName, std::span<TimeSeg const> newSegments);

    /// Empty for an event without a name.
    std::string_view nameView() const { return name ? name : ""; }
    std::span<TimeSeg const> times() const { return {segments, static_cast<size_t>(segmentCount)}; }

    /// May be null.
    char const* name;
    int32_t segmentCount;
    TimeSeg const* segments;
    /// Not owned; may be null.
    UserData* userData;
};

IMAGE_LAYOUT(Event, 16, (name, 0), (segmentCount, 4), (segments, 8), (userData, 12));

} // namespace anim
