/*
 * Keeps its members twice: a list for raycasts and an array that is sorted along Z to find
 * candidate pairs. Pairs are indices into that array, so removing a member clears them.
 * `updatePairs` must run after members are added, removed or moved, and before the pairs are read.
 */
#include "coll/SweepAndPruneShape.h"

#include "coll/SphereShape.h"
#include "coll/TransformShape.h"
#include "ovs/Log.h"

namespace coll {
namespace {

constexpr char const* logChannel = "SweepAndPrune";

struct Interval {
    float low;
    float high;
};

// A sphere of radius 2 at height 5 spans 3 to 7. Anything else counts as a single point.
Interval extentAlongZ(ShapePtr const& member) {
    auto const [shape, transform] = PlacedShape::of(*member);
    bool const isSphere = shape && shape->getType() == Shape::Sphere;
    float const radius = isSphere ? static_cast<SphereShape const*>(shape)->radius : 0;
    return {transform.translation.z - radius, transform.translation.z + radius};
}

} // namespace

void SweepAndPruneShape::addShape(ShapePtr const& shape) {
    if (_members.size() == maxMembers) {
        OVS_LOG_ERROR(logChannel) << "Too many spheres in collision world";
    } else if (shape) {
        _list.addShape(shape);
        _members.push_back(shape);
    }
}

void SweepAndPruneShape::removeShape(ShapePtr const& shape) {
    if (auto const found = std::find(_members.begin(), _members.end(), shape); found != _members.end()) {
        _list.removeShape(shape);
        _members.eraseUnordered(found);
        _pairs.clear();
    }
}

void SweepAndPruneShape::updatePairs() {
    _pairs.clear();
    // The ordering is total, so that a NaN can't lead the sort astray.
    std::ranges::sort(_members, [](ShapePtr const& left, ShapePtr const& right) {
        return std::weak_order(extentAlongZ(left).low, extentAlongZ(right).low) < 0;
    });
    for (uint32_t i = 0; i < _members.size(); ++i) {
        float const high = extentAlongZ(_members[i]).high;
        // Members are sorted by their low end, so the first one that starts above `high` ends the
        // search. Spans 0 to 4, 1 to 2 and 3 to 5 give the pairs (0, 1) and (0, 2).
        for (uint32_t j = i + 1; j < _members.size() && high >= extentAlongZ(_members[j]).low; ++j) {
            _pairs.push_back({i, j});
            if (_pairs.size() == maxPairs) {
                OVS_LOG_ERROR(logChannel)
                    << "Too many contact pair candidates. Some contacts are being skipped.";
                return;
            }
        }
    }
}

} // namespace coll
