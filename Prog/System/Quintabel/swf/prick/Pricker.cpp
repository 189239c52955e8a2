/*
 * Keeps a frame's triangles in a ring and searches them for the topmost one around a point.
 * reset() starts the frame, record() fills the ring during drawing, and prick() reads only what
 * came since the last reset. The count runs on past the capacity and its remainder picks the slot,
 * so new triangles overwrite the oldest.
 */
#include "swf/prick/Pricker.h"

#include "ovs/Log.h"
#include "swf/Charaster.h"
#include "swf/LogChannel.h"

#include <algorithm>

namespace swf::prick {
namespace {

using Point = Pricker::Point;

/// Its sign tells on which side of the edge the point lies; 0 is on it.
float sideOf(Point const& from, Point const& to, float x, float y) {
    // A cross product: for the edge from (0, 0) to (4, 0), the point (1, 1) gives 4 and (1, -1)
    // gives -4.
    return (from.x - x) * (to.y - from.y) + (to.x - from.x) * (y - from.y);
}

} // namespace

bool Pricker::Triangle::contains(float x, float y) const {
    float const first = sideOf(corners[0], corners[1], x, y);
    float const second = sideOf(corners[1], corners[2], x, y);
    float const third = sideOf(corners[2], corners[0], x, y);
    // Either sign will do, because the corners may run either way round.
    return (first > 0 && second > 0 && third > 0) || (first < 0 && second < 0 && third < 0);
}

Pricker::Pricker(crt::InitStatus& status)
    : _triangles(configuration().pool, configuration().pointCapacity / 3) {
    // record() divides by the number of slots, so a capacity below three points has to fail here
    // too.
    if (!_triangles.empty()) {
        status.setSucceeded();
    } else {
        OVS_LOG_ERROR(characterLogChannel) << "Pricker: not enough memory to allocate shape points";
    }
}

void Pricker::reset() {
    thread::ScopedLock const lock(_lock);
    _wasFull = _count > _triangles.size();
    _count = 0;
}

void Pricker::record(FlashInstance& instance, Charaster const& character, std::span<Point const> points,
                     float depth) {
    if (!character.name) {
        return;
    }
    thread::ScopedLock const lock(_lock);
    for (; points.size() >= 3; points = points.subspan(3)) {
        if (_count == _triangles.size() && !_wasFull) {
            OVS_LOG_ERROR(characterLogChannel) << "Pricker: not enough memory to store shape points";
        }
        _triangles[_count++ % _triangles.size()] = {
            {points[0], points[1], points[2]}, depth, &character, &instance};
    }
}

void Pricker::forget(FlashInstance const& instance) {
    thread::ScopedLock const lock(_lock);
    for (Triangle& triangle : _triangles) {
        if (triangle.instance == &instance) {
            // The entry keeps its slot, so the ring's order holds, and prick() skips it.
            triangle.instance = nullptr;
        }
    }
}

Charaster* Pricker::prick(float x, float y, FlashInstance** outInstance) const {
    thread::ScopedLock const lock(_lock);
    Triangle const* best = nullptr;
    // With 682 slots and 700 triangles the search runs from 18 to 699, oldest first, so that >=
    // lets the later of two equal depths win.
    for (size_t index = _count - std::min(_count, _triangles.size()); index < _count; ++index) {
        Triangle const& triangle = _triangles[index % _triangles.size()];
        if (triangle.instance && (!best || triangle.depth >= best->depth) && triangle.contains(x, y)) {
            best = &triangle;
        }
    }
    if (outInstance) {
        *outInstance = best ? best->instance : nullptr;
    }
    return best ? const_cast<Charaster*>(best->character) : nullptr;
}

} // namespace swf::prick
