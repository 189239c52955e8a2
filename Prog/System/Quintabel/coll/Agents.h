#pragma once

#include "coll/CollisionAgent.h"

namespace coll {

/// The contact of the sphere `a` with `b`, which must be of a type that provides closest points. Either may
/// be under one transform shape.
void getClosestPointsShapeWithCpProviderToSphere(ShapePtr const& a, ShapePtr const& b,
                                                 Shape::Type requiredType, QueryContext const& context,
                                                 PointCollector& collector);

template <Shape::Type otherType>
class SphereAgent final : public CollisionAgent {
public:
    void collide(ShapePtr const& a, ShapePtr const& b, QueryContext const& context,
                 PointCollector& collector) const override {
        getClosestPointsShapeWithCpProviderToSphere(a, b, otherType, context, collector);
    }
};

using SphereSphereAgent = SphereAgent<Shape::Sphere>;
using SphereTriangleSoupAgent = SphereAgent<Shape::TriangleSoup>;
using SphereVoxelGridAgent = SphereAgent<Shape::VoxelGrid>;

/// Collides each member of a list with the other shape.
class ListAgent final : public CollisionAgent {
public:
    void collide(ShapePtr const& a, ShapePtr const& b, QueryContext const& context,
                 PointCollector& collector) const override;
};

/// Chooses the agent by the children of transform shapes.
class TransformAgent final : public CollisionAgent {
public:
    void collide(ShapePtr const& a, ShapePtr const& b, QueryContext const& context,
                 PointCollector& collector) const override;
};

/// Collides a member of a sweep-and-prune set with those that it is paired with, by the world's agents.
class SphereGranulatorAgent final : public CollisionAgent {
public:
    void collide(ShapePtr const& a, ShapePtr const& b, QueryContext const& context,
                 PointCollector& collector) const override;
};

} // namespace coll
