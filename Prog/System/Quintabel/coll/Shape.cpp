#include "coll/Shape.h"

#include "coll/TransformShape.h"
#include "datacompile/AutoRegister.h"

DATACOMPILE_REGISTER(coll::Shape);
DATACOMPILE_REGISTER(coll::ShapeWithCpProvider);
DATACOMPILE_REGISTER(coll::ShapeContainer);

namespace coll {
namespace {

/// Leaves room for the references that are taken at run time.
constexpr uint32_t maxStoredReferences = 1 << 30;

} // namespace

bool RayQuery::ignores(Shape const& shape) const {
    return ignored && (ignored == &shape || PlacedShape::of(*ignored).shape == &shape);
}

void RayResult::offer(float hitFraction, math::Vector3 const& hitNormal, Shape* hitShape) {
    if (hitFraction < fraction) {
        *this = {hitFraction, hitNormal, hitShape};
    }
}

Shape::Shape(datacompile::Input& in) : RefObject(in) {
    in.record(this);
}

bool Shape::_Validator() const {
    return getRefCount() <= maxStoredReferences;
}

void Shape::_PostCreator() {
    // The references from inside the image are counted already, and keep the last one elsewhere from freeing
    // the shape. Without any, the image itself holds one.
    if (getRefCount() == 0) {
        addRef();
    }
}

ShapeWithCpProvider::ShapeWithCpProvider(datacompile::Input& in) : Shape(in) {
    in.record(this);
}

ShapeContainer::ShapeContainer(datacompile::Input& in) {
    in.record(this);
}

} // namespace coll
