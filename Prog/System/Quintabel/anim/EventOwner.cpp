/*
 * Works out which events a playback step passes and adds them to a FiredEvents list. collectEvents
 * moves the step and each stored segment to times that count from the start of the range, then
 * hands them to collectOnce or, for looping playback, to collectEachTurn. Entry and exit events
 * take the same path with a very short step at one end of the range 0 to 1, whereas spanning
 * events are picked by comparing their segments with that range.
 */
#include "anim/EventOwner.h"

#include "anim/FiredEvents.h"
#include "anim/Playback.h"
#include "datacompile/AutoRegister.h"

#include <cmath>

DATACOMPILE_REGISTER(anim::EventOwner);

namespace anim {
namespace {

constexpr TimeSeg unitRange{0, 1};

TimeSeg shifted(TimeSeg const& stretch, float origin) {
    return {stretch.start - origin, stretch.end - origin};
}

TimeSeg clamped(TimeSeg const& stretch, float length) {
    return {std::max(std::min(stretch.start, length), 0.0f), std::max(std::min(stretch.end, length), 0.0f)};
}

/// A stretch leaves its end to the next step, unless the range ends there too.
bool touches(TimeSeg const& covered, TimeSeg const& segment, float length) {
    // With a length of 1, a step from 0.2 to 0.4 leaves an event at 0.4 to the step that begins
    // there. An event at 1 has no such next step, so the one that reaches 1 takes it. The exact
    // comparison works because both times were clamped to the same length.
    bool const startsAtTheVeryEnd =
        segment.start == covered.end && std::abs(covered.end - length) < tolerance;
    return (segment.start < covered.end || startsAtTheVeryEnd) && segment.end >= covered.start;
}

/// Here and below, all times count from the start of the range.
void collectOnce(FiredEvents& events, Event const& event, TimeSeg const& segment, TimeSeg const& step,
                 float length) {
    TimeSeg const covered = clamped(step, length);
    if (touches(covered, segment, length)) {
        events.add(event, std::max(segment.start - covered.start, 0.0f));
    }
}

void collectEachTurn(FiredEvents& events, Event const& event, TimeSeg const& segment, TimeSeg const& step,
                     float length) {
    float const firstTurn = std::floor(step.start / length);
    // Every turn but the first and the last adds an entry, so the list is full after this many.
    for (uint32_t turn = 0; turn <= events.capacity(); ++turn) {
        // With a length of 1, a step from 0.9 to 2.1 visits the turns that start at 0, 1 and 2,
        // and covers 0.9 to 1, 0 to 1 and 0 to 0.1 of them. An event at 0.05 is added twice, with
        // offsets 0.15 and 1.15.
        float const turnStart = (firstTurn + static_cast<float>(turn)) * length;
        if (!(turnStart < step.end)) {
            return;
        }
        TimeSeg const covered = clamped(shifted(step, turnStart), length);
        if (touches(covered, segment, length)) {
            events.add(event, segment.start >= covered.start ? turnStart + segment.start - step.start : 0);
        }
    }
}

} // namespace

EventOwner::EventOwner(datacompile::Input& in) {
    in.relocate(eventList);
    in.record(this);
}

EventOwner::~EventOwner() {
    delete eventList;
}

void EventOwner::setEventList(std::unique_ptr<EventList> list) {
    // Takes ownership of the new list and deletes the former one; null leaves the owner without
    // events.
    delete std::exchange(eventList, list.release());
}

void EventOwner::collectEvents(FiredEvents& events, TimeSeg const& range, float from, float to,
                               bool isLooping) const {
    float const length = range.length();
    // Looping divides by the length, so zero, negative and NaN lengths are refused there. Infinite
    // or NaN times would give no usable step.
    if (!eventList || !std::isfinite(to - from) || (isLooping && !(length > 0))) {
        return;
    }
    TimeSeg const step{std::min(from, to), std::max(from, to)};
    auto* const collect = isLooping ? collectEachTurn : collectOnce;
    for (Event const& event : *eventList) {
        for (TimeSeg const& stored : event.times()) {
            TimeSeg const segment = shifted(stored, range.start);
            // Must come before the clamping, which would squeeze a segment from 1.2 to 1.5 onto
            // the end of a range of length 1 and so make it fire there.
            if (segment.start <= length && segment.end >= 0) {
                collect(events, event, clamped(segment, length), step, length);
            }
        }
    }
}

void EventOwner::collectEntryEvents(FiredEvents& events, uint32_t flags) {
    if (!fired) {
        _collectAtEnd(events, (flags & PlayBackward) == 0);
        fired = true;
    }
}

void EventOwner::collectExitEvents(FiredEvents& events, uint32_t flags) const {
    _collectAtEnd(events, (flags & PlayBackward) != 0);
}

void EventOwner::collectSpanningEvents(FiredEvents& events) const {
    if (!eventList) {
        return;
    }
    for (Event const& event : *eventList) {
        for (TimeSeg const& segment : event.times()) {
            if (std::abs(segment.start - unitRange.start) < tolerance &&
                std::abs(segment.end - unitRange.end) < tolerance) {
                events.add(event, 0);
            }
        }
    }
}

void EventOwner::_collectAtEnd(FiredEvents& events, bool isAtStart) const {
    // Playback is entered at the start and left at the end, or the reverse with PlayBackward. The
    // step never loops, so time 1 stays the end and doesn't wrap to 0.
    if (isAtStart) {
        collectEvents(events, unitRange, unitRange.start, unitRange.start + tolerance, false);
    } else {
        collectEvents(events, unitRange, unitRange.end - tolerance, unitRange.end, false);
    }
}

} // namespace anim
