#pragma once

#include "coll/ListShape.h"
#include "cstl/VectorFixArray.h"

#include <span>

namespace coll {

/// Transform shapes over spheres, and the pairs of them that overlap along Z and so may touch.
/// `updateTransforms` doesn't reach the members: whoever moves one updates that one.
class SweepAndPruneShape final : public Shape, public ShapeContainer {
public:
    static constexpr uint32_t maxMembers = 812;
    static constexpr uint32_t maxPairs = 1024;

    /// Indices of members.
    struct ContactPair {
        uint32_t a;
        uint32_t b;
    };

    bool raycast(RayQuery const& query, RayResult& result) override { return _list.raycast(query, result); }
    Type getType() const override { return SweepAndPrune; }
    ShapeContainer* getContainer() override { return this; }
    rtti::TypeId getTypeId() const override { return rtti::typeId<SweepAndPruneShape>; }

    /// A full set logs an error and ignores the shape.
    void addShape(ShapePtr const& shape) override;
    /// Also forgets the pairs.
    void removeShape(ShapePtr const& shape) override;

    /// Reorders the members.
    void updatePairs();

    std::span<ShapePtr const> members() const { return _members; }
    std::span<ContactPair const> pairs() const { return _pairs; }

private:
    /// The members again, in the order they were added.
    ListShape _list;
    cstl::VectorFixArray<ShapePtr, maxMembers> _members;
    cstl::VectorFixArray<ContactPair, maxPairs> _pairs;
};

} // namespace coll
