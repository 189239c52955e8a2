#include "swf/prick/Pricker.h"

#include "ovs/Log.h"
#include "swf/Charaster.h"
#include "swf/LogChannel.h"

#include <utility>

namespace swf::prick {
namespace {

using Point = Pricker::Point;

/// Its sign tells on which side of the edge the point lies; 0 is on it.
float sideOf(Point const& from, Point const& to, float x, float y) {
    return (from.x - x) * (to.y - from.y) + (to.x - from.x) * (y - from.y);
}

bool isInsideAny(std::span<Point const> triangles, float x, float y) {
    for (; triangles.size() >= 3; triangles = triangles.subspan(3)) {
        float const first = sideOf(triangles[0], triangles[1], x, y);
        float const second = sideOf(triangles[1], triangles[2], x, y);
        float const third = sideOf(triangles[2], triangles[0], x, y);
        if ((first > 0 && second > 0 && third > 0) || (first < 0 && second < 0 && third < 0)) {
            return true;
        }
    }
    return false;
}

} // namespace

Pricker::Pricker(crt::InitStatus& status) {
    Configuration const& settings = configuration();
    if (_records.setCapacity(settings.recordCapacity, settings.pool) &&
        _points.setCapacity(settings.pointCapacity, settings.pool)) {
        status.setSucceeded();
    } else {
        OVS_LOG_ERROR(characterLogChannel) << "Pricker: not enough memory to allocate shape points";
    }
}

void Pricker::reset() {
    thread::ScopedLock const lock(_lock);
    _records.clear();
    _points.clear();
    _wasFull = std::exchange(_isFull, false);
}

void Pricker::record(FlashInstance& instance, Charaster const& character, std::span<Point const> points,
                     float depth) {
    if (!character.name || points.empty()) {
        return;
    }
    thread::ScopedLock const lock(_lock);
    if (points.size() > _points.capacity() - _points.size()) {
        if (!std::exchange(_isFull, true) && !_wasFull) {
            OVS_LOG_ERROR(characterLogChannel) << "Pricker: not enough memory to store shape points";
        }
        return;
    }
    _records.push_back({&instance, &character, {_points.end(), points.size()}, depth});
    for (Point const& point : points) {
        _points.push_back(point);
    }
}

void Pricker::forget(FlashInstance const& instance) {
    thread::ScopedLock const lock(_lock);
    for (Record& record : _records) {
        if (record.instance == &instance) {
            record.points = {};
        }
    }
}

Charaster* Pricker::prick(float x, float y, FlashInstance** outInstance) const {
    thread::ScopedLock const lock(_lock);
    Record const* best = nullptr;
    for (Record const& record : _records) {
        if ((!best || record.depth >= best->depth) && isInsideAny(record.points, x, y)) {
            best = &record;
        }
    }
    if (outInstance) {
        *outInstance = best ? best->instance : nullptr;
    }
    return best ? const_cast<Charaster*>(best->character) : nullptr;
}

} // namespace swf::prick
