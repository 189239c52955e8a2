/*
 * Turns pairs of shapes into contacts for a collector. Containers are opened step by step: lists
 * by member, transform shapes by looking up an agent for what they hold, sweep-and-prune sets by
 * their stored pairs, with each step going back to an agent table. At the bottom a sphere's centre
 * is moved into the other shape's space, the closest point is sought there, and the contact is
 * moved back to world space. World transforms and stored pairs are read as they stand, so both
 * must be up to date before a query.
 */
#include "coll/Agents.h"

#include "coll/SphereShape.h"
#include "coll/TransformShape.h"
#include "coll/World.h"
#include "ovs/Log.h"

namespace coll {
namespace {

// Must pass before the static casts in the caller, which don't check the type themselves.
bool haveTypes(Shape const& first, Shape const& second, Shape::Type requiredType) {
    constexpr char const* logChannel = "coll::getClosestPointsShapeWithCpProviderToSphere()";
    if (first.getType() != Shape::Sphere) {
        OVS_LOG_ERROR(logChannel) << "First shape must be SphereShape, given type "
                                  << static_cast<int>(first.getType());
        return false;
    }
    if (second.getType() != requiredType) {
        OVS_LOG_ERROR(logChannel) << "Second shape must have type " << static_cast<int>(requiredType)
                                  << ", given type " << static_cast<int>(second.getType());
        return false;
    }
    return true;
}

} // namespace

void getClosestPointsShapeWithCpProviderToSphere(ShapePtr const& a, ShapePtr const& b,
                                                 Shape::Type requiredType, QueryContext const& context,
                                                 PointCollector& collector) {
    PlacedShape const sphere = PlacedShape::of(*a);
    PlacedShape const other = PlacedShape::of(*b);
    // A shape is never tested against itself. The null tests come before `haveTypes`, which
    // dereferences both children.
    if (a == b || !sphere.shape || !other.shape || !haveTypes(*sphere.shape, *other.shape, requiredType)) {
        return;
    }
    float const radius = static_cast<SphereShape const*>(sphere.shape)->radius;
    // `getClosestPoint` measures from the centre but the limits count from the sphere's surface,
    // so the radius is added: radius 2 and a smaller limit of 0.5 give 2.5. A collector that
    // already holds an overlap of -0.3 leaves 1.7, so only deeper ones are found.
    float const reach = radius + std::min(collector.maxDistance, context.maxDistance);
    math::Vector3 const centre = other.transform.pointToLocal(sphere.transform.translation);
    math::Vector3 point{};
    if (static_cast<ShapeWithCpProvider const*>(other.shape)->getClosestPoint(centre, reach, point)) {
        // With the centre 2.3 from the point and a radius of 2, the distance is 0.3. The contact
        // names `b` as it was passed, so a transform shape rather than the geometry under it.
        collector.addContact({.point = other.transform.pointToWorld(point),
                              .normal = other.transform.directionToWorld(normalized(centre - point)),
                              .distance = distance(centre, point) - radius,
                              .shape = b});
    }
}

void ListAgent::collide(ShapePtr const& a, ShapePtr const& b, QueryContext const& context,
                        PointCollector& collector) const {
    // When both are lists, `a` is opened first and `b` goes on whole, for the table to choose an
    // agent for each member against it.
    if (a->getType() == Shape::List) {
        for (ShapePtr const& member : static_cast<ListShape const&>(*a).members) {
            context.agents->collide(member, b, context, collector);
        }
    } else if (b->getType() == Shape::List) {
        for (ShapePtr const& member : static_cast<ListShape const&>(*b).members) {
            context.agents->collide(a, member, context, collector);
        }
    } else {
        OVS_LOG_ERROR("coll::ListAgent") << "Incorrect use of ListAgent, one of the shapes must be ListShape";
    }
}

void TransformAgent::collide(ShapePtr const& a, ShapePtr const& b, QueryContext const& context,
                             PointCollector& collector) const {
    if (a->getType() != Shape::Transformed && b->getType() != Shape::Transformed) {
        OVS_LOG_ERROR("coll::TransformAgent")
            << "Incorrect use of TransformAgent, one of the shapes must be TransformShape";
        return;
    }
    Shape* const innerA = PlacedShape::of(*a).shape;
    Shape* const innerB = PlacedShape::of(*b).shape;
    if (!innerA || !innerB) {
        return;
    }
    // Geometry stays under its transform shape, which is what places it and what a set knows it by.
    if (CollisionAgent const* const agent = context.agents->find(innerA->getType(), innerB->getType())) {
        // A container child is passed without its transform shape, since `updateTransforms` has
        // already carried that placement down into it. Nested transform shapes are peeled off one
        // per call in this way.
        agent->collide(innerA->getContainer() ? innerA : a, innerB->getContainer() ? innerB : b, context,
                       collector);
    }
}

void SphereGranulatorAgent::collide(ShapePtr const& a, ShapePtr const& b, QueryContext const& context,
                                    PointCollector& collector) const {
    // The world's table goes before the query's, but `context` is passed on unchanged, so agents
    // that look further use its own table.
    AgentTable const& agents = World::instance() ? World::instance()->getAgents() : *context.agents;
    auto const& set = static_cast<SweepAndPruneShape const&>(*b);
    for (SweepAndPruneShape::ContactPair const& pair : set.pairs()) {
        ShapePtr const& first = set.members()[pair.a];
        ShapePtr const& second = set.members()[pair.b];
        // Pairs are ordered by position along Z, so `a` may be on either side. It is matched by
        // pointer and then passed first, where sphere agents expect the sphere.
        if (first == a || second == a) {
            agents.collide(a, first == a ? second : first, context, collector);
        }
    }
}

} // namespace coll
