#pragma once

#include "coll/Shape.h"

namespace coll {

/// Centred on its origin. A ray from inside hits it on the way out.
class SphereShape final : public ShapeWithCpProvider {
public:
    explicit SphereShape(float radius) : radius(radius) {}
    explicit SphereShape(datacompile::Input& in);

    bool raycast(RayQuery const& query, RayResult& result) override;
    /// Any point inside counts as within reach.
    bool getClosestPoint(math::Vector3 const& point, float maxDistance,
                         math::Vector3& closest) const override;
    Type getType() const override { return Sphere; }
    rtti::TypeId getTypeId() const override { return rtti::typeId<SphereShape>; }

    float radius;
};

IMAGE_LAYOUT(SphereShape, 12, (radius, 8));

} // namespace coll
