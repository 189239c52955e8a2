#pragma once

#include "coll/Transform.h"
#include "cstl/RefPtr.h"

namespace coll {

class Shape;
class ShapeContainer;

using ShapePtr = cstl::RefPtr<Shape>;

struct RayQuery {
    /// Whether `shape` is the ignored one, or the child of an ignored transform shape.
    bool ignores(Shape const& shape) const;

    ShapePtr ignored;
    math::Vector3 start;
    math::Vector3 end;
};

/// The nearest hit so far.
struct RayResult {
    bool hasHit() const { return fraction < 1; }
    /// Keeps the hit if it is nearer.
    void offer(float hitFraction, math::Vector3 const& hitNormal, Shape* hitShape);

    /// Of the way from the start to the end.
    float fraction = 1;
    math::Vector3 normal = math::vZero;
    ShapePtr shape;
};

/// Collision geometry, or a group of it. Shapes are shared by reference count. One in a data image lives as
/// long as the image, which must outlive the references to it. One thread at a time.
class Shape : public cstl::RefObject {
public:
    enum Type { Sphere, TriangleSoup, VoxelGrid, List, Transformed, SweepAndPrune, TypeCount };

    /// Soups and lists answer whether the result now holds a hit; other shapes whether they were hit at all.
    virtual bool raycast(RayQuery const& query, RayResult& result) = 0;
    virtual Type getType() const = 0;
    /// Null for a shape that holds no others.
    virtual ShapeContainer* getContainer() { return nullptr; }
    virtual rtti::TypeId getTypeId() const = 0;

    /// Recomputes the world transforms in and below the shape.
    virtual void updateTransforms(Transform const& /*parent*/) {}

    /// Image hooks.
    bool _Validator() const;
    void _PostCreator();

protected:
    Shape() = default;
    explicit Shape(datacompile::Input& in);
};

IMAGE_LAYOUT(Shape, 8);

class ShapeWithCpProvider : public Shape {
public:
    /// The nearest point of the surface; false when that is not within `maxDistance`.
    virtual bool getClosestPoint(math::Vector3 const& point, float maxDistance,
                                 math::Vector3& closest) const = 0;

protected:
    ShapeWithCpProvider() = default;
    explicit ShapeWithCpProvider(datacompile::Input& in);
};

IMAGE_LAYOUT(ShapeWithCpProvider, 8);

class ShapeContainer {
public:
    virtual ~ShapeContainer() = default;

    virtual void addShape(ShapePtr const& shape) = 0;
    /// Ignores a shape that is no member.
    virtual void removeShape(ShapePtr const& shape) = 0;

protected:
    ShapeContainer() = default;
    explicit ShapeContainer(datacompile::Input& in);
};

IMAGE_LAYOUT(ShapeContainer, 4);

} // namespace coll
