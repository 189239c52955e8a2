/*
 * Wraps a triangle soup as a collision shape that only points at the faces, and can be made from a
 * live soup or out of a loaded image.
 */
#pragma once

#include "coll/Shape.h"
#include "coll/ext/soup/TriangleSoup.h"

namespace coll {

/// The faces of a soup, which must outlive the shape.
class TriangleSoupShape final : public ShapeWithCpProvider {
public:
    explicit TriangleSoupShape(ext::soup::TriangleSoup const& soup) : soup(&soup) {}
    explicit TriangleSoupShape(datacompile::Input& in);

    bool raycast(RayQuery const& query, RayResult& result) override;
    bool getClosestPoint(math::Vector3 const& point, float maxDistance,
                         math::Vector3& closest) const override;
    Type getType() const override { return TriangleSoup; }
    rtti::TypeId getTypeId() const override { return rtti::typeId<TriangleSoupShape>; }

    /// Image hook.
    bool _Validator() const { return soup != nullptr; }

    ext::soup::TriangleSoup const* soup;
};

// The pointer follows 8 bytes of base and takes 4 itself, which makes 12, so this layout is one
// for 32-bit pointers.
IMAGE_LAYOUT(TriangleSoupShape, 12, (soup, 8));

} // namespace coll
