/*
 * Caches a child's world placement, which raycasts and `PlacedShape::of` then read, so a change to
 * `local` shows only after `updateTransforms`.
 */
#include "coll/TransformShape.h"

namespace coll {

void SingleShapeContainer::removeShape(ShapePtr const& shape) {
    if (_child == shape) {
        _child.reset();
    }
}

TransformShape::TransformShape(ShapePtr const& child, Transform const& local) : local(local), _world(local) {
    addShape(child);
}

bool TransformShape::raycast(RayQuery const& query, RayResult& result) {
    Shape* const child = getChild().get();
    if (!child || query.ignores(*this)) {
        return false;
    }
    // Transform shapes inside a container already include this placement, so the query stays in
    // world space; converting it here would apply the placement twice.
    if (child->getContainer()) {
        return child->raycast(query, result);
    }
    // The child gets a result of its own, so that an earlier shape's hit isn't taken for its.
    RayResult hit;
    if (!child->raycast({query.ignored, _world.pointToLocal(query.start), _world.pointToLocal(query.end)},
                        hit)) {
        return false;
    }
    // The fraction needs no conversion, because a rigid transform keeps the proportions of the
    // segment.
    result.offer(hit.fraction, _world.directionToWorld(hit.normal), this);
    return true;
}

void TransformShape::updateTransforms(Transform const& parent) {
    _world = local.within(parent);
    if (getChild()) {
        getChild()->updateTransforms(_world);
    }
}

// The result holds a plain pointer, so the caller must keep the shape alive.
PlacedShape PlacedShape::of(Shape& shape) {
    if (shape.getType() != Shape::Transformed) {
        return {&shape, {}};
    }
    auto const& placed = static_cast<TransformShape const&>(shape);
    return {placed.getChild().get(), placed.getWorld()};
}

} // namespace coll
