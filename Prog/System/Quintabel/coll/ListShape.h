#pragma once

#include "coll/Shape.h"
#include "cstl/BidirectionalList.h"

namespace coll {

/// Shapes in the order they were added. The members of a list in a data image must not be changed.
class ListShape final : public Shape, public ShapeContainer {
public:
    ListShape() = default;
    explicit ListShape(datacompile::Input& in);

    bool raycast(RayQuery const& query, RayResult& result) override;
    Type getType() const override { return List; }
    ShapeContainer* getContainer() override { return this; }
    rtti::TypeId getTypeId() const override { return rtti::typeId<ListShape>; }
    void updateTransforms(Transform const& parent) override;

    void addShape(ShapePtr const& shape) override;
    void removeShape(ShapePtr const& shape) override { members.remove(shape); }

    /// Image hook.
    bool _Validator() const;

    cstl::BidirectionalList<ShapePtr> members;

private:
    bool _canBeWalked(int depth, int& visitsLeft) const;
};

IMAGE_LAYOUT(ListShape, 28, (members, 12));

} // namespace coll
