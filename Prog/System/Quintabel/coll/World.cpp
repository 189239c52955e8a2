/*
 * Keeps the shapes in a tree whose root list also holds the sweep-and-prune set of placed spheres,
 * so a query to the root reaches both. Contacts need `initAgents` first. Those among placed
 * spheres also need an `update` after the spheres are added.
 */
#include "coll/World.h"

#include "coll/Agents.h"
#include "coll/TransformShape.h"

namespace coll {

World::World() {
    _root->addShape(_spheres);
}

void World::initAgents() {
    _agents.set(Shape::Sphere, Shape::TriangleSoup, new SphereTriangleSoupAgent);
    _agents.set(Shape::Sphere, Shape::VoxelGrid, new SphereVoxelGridAgent);
    _agents.set(Shape::Sphere, Shape::Sphere, new SphereSphereAgent);
    _agents.setAll(Shape::Transformed, new TransformAgent);
    // After the transforms, so that a list is taken apart first.
    _agents.setAll(Shape::List, new ListAgent);
    _agents.set(Shape::Sphere, Shape::SweepAndPrune, new SphereGranulatorAgent);
}

void World::addShape(ShapePtr const& shape) {
    _containerFor(*shape).addShape(shape);
    // `update` leaves out the spheres of the set, so they get their world transforms here.
    shape->updateTransforms({});
}

void World::update() {
    _root->updateTransforms({});
    _spheres->updatePairs();
}

void World::getClosestPoints(ShapePtr const& shape, QueryContext const& context,
                             PointCollector& collector) const {
    _agents.collide(shape, _root, context, collector);
}

ShapeContainer& World::_containerFor(Shape& shape) const {
    Shape const* const child = PlacedShape::of(shape).shape;
    // Only a child distinct from the shape itself counts, so a bare sphere goes to the root.
    // `removeShape` repeats this choice, so the child must not change while the shape is in the
    // world.
    bool const isPlacedSphere = child && child != &shape && child->getType() == Shape::Sphere;
    return isPlacedSphere ? *_spheres->getContainer() : *_root->getContainer();
}

} // namespace coll
