#pragma once

#include "cstl/VectorFixArray.h"
#include "game/ap/ActionPoint.h"
#include "mem/Owned.h"

namespace ap {

/// Owns action points, in the order in which they were added. Scripts may add and remove points during a
/// walk. Points are destroyed only by `update` and `clear`, which scripts can't call, so a pointer to one
/// stays good across an event.
class PointList {
public:
    static constexpr uint32_t capacity = 100;

    using Selection = cstl::VectorFixArray<ActionPoint*, capacity>;

    ~PointList() { clear(); }

    uint32_t size() const { return _points.size(); }
    bool isFull() const { return size() == capacity; }

    /// The list must not be full.
    void add(mem::Owned<ActionPoint> point) { _points.push_back(*point.release()); }
    /// Null when no point has the id.
    ActionPoint* find(int32_t id) const;
    /// Takes the point out of play. It stays alive for the scripts that hold it, until `capacity` others have
    /// been removed after it.
    void remove(ActionPoint& point);
    void clear();

    /// Updates every point, and then destroys those that were dead after their turn and those that were
    /// removed long ago.
    void update(float dt);

    /// The points that are `PS_ACTIVE` now.
    Selection activePoints() const;

    /// Visits each of the points so far that is still listed when its turn comes. Those that the visits add
    /// wait for the next walk.
    template <class Visit>
    void forEach(Visit visit) const {
        int32_t const latest = ActionPoint::latestId();
        for (ActionPoint& point : _points) {
            if (point.id() > latest) {
                return;
            }
            visit(point);
        }
    }

    /// Makes all points, removed ones too, let go of their Lua values.
    void releaseScriptValues();

private:
    using Points = cstl::SafeExclusiveBDList<ActionPoint>;

    Points _points;
    Points _removed;
};

} // namespace ap
