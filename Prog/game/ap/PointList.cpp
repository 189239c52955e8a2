/*
 * Points live in two lists: those in play, and those that were removed but that scripts may still
 * hold. `remove` only moves a point from the first to the second. Memory is freed in `update`,
 * after the walk over the points, or in `clear`, so no event handler sees its point vanish.
 */
#include "game/ap/PointList.h"

namespace ap {

// Looks only among the points in play, so the id of a removed point gives null.
ActionPoint* PointList::find(int32_t id) const {
    for (ActionPoint& point : _points) {
        if (point.id() == id) {
            return &point;
        }
    }
    return nullptr;
}

void PointList::remove(ActionPoint& point) {
    _removed.push_back(point);
    point.withdraw();
}

void PointList::clear() {
    for (Points* const points : {&_points, &_removed}) {
        while (ActionPoint* const point = points->pop_front()) {
            mem::destroy(mem::defaultPool(), point);
        }
    }
}

void PointList::update(float dt) {
    Selection dead;
    forEach([&](ActionPoint& point) {
        point.update(dt);
        if (point.isGone()) {
            dead.push_back(&point);
        }
    });
    // One that was noted as dead may have been removed by a later point's turn. `_removed` holds
    // it then, and frees it in due course.
    for (ActionPoint* const point : dead) {
        if (_points.contains(*point)) {
            mem::destroy(mem::defaultPool(), point);
        }
    }
    // The oldest go first: with 103 removed points, three are destroyed and 100 stay.
    while (_removed.size() > capacity) {
        mem::destroy(mem::defaultPool(), _removed.pop_front());
    }
}

PointList::Selection PointList::activePoints() const {
    Selection active;
    for (ActionPoint& point : _points) {
        if (point.getState() == PS_ACTIVE) {
            active.push_back(&point);
        }
    }
    return active;
}

void PointList::releaseScriptValues() {
    for (Points const* const points : {&_points, &_removed}) {
        for (ActionPoint const& point : *points) {
            if (IPhysics* const physics = point.getPhysics()) {
                physics->releaseScriptValues();
            }
        }
    }
}

} // namespace ap
