#pragma once

#include "coll/Shape.h"

namespace coll {

/// A container of at most one shape: adding another replaces it.
class SingleShapeContainer : public ShapeContainer {
public:
    void addShape(ShapePtr const& shape) override { _child = shape; }
    void removeShape(ShapePtr const& shape) override;

    /// May be null.
    ShapePtr const& getChild() const { return _child; }

private:
    ShapePtr _child;
};

/// Places its child. A child that is a container is not moved itself: only the transform shapes inside it
/// are.
class TransformShape final : public Shape, public SingleShapeContainer {
public:
    /// The world transform starts as the local one.
    explicit TransformShape(ShapePtr const& child, Transform const& local = {});

    /// A hit of a child that is no container names this shape.
    bool raycast(RayQuery const& query, RayResult& result) override;
    Type getType() const override { return Transformed; }
    ShapeContainer* getContainer() override { return this; }
    rtti::TypeId getTypeId() const override { return rtti::typeId<TransformShape>; }
    void updateTransforms(Transform const& parent) override;

    /// As of the last `updateTransforms`.
    Transform const& getWorld() const { return _world; }

    Transform local;

private:
    Transform _world;
};

/// A shape seen through one level of transform.
struct PlacedShape {
    /// A transform shape's child at its world transform; any other shape at the origin.
    static PlacedShape of(Shape& shape);

    /// Null for a transform shape without a child.
    Shape* shape;
    Transform transform;
};

} // namespace coll
