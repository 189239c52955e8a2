#pragma once

#include "coll/Shape.h"

namespace coll {

/// Where two shapes come closest, in world space.
struct Contact {
    /// On the second shape.
    math::Vector3 point = math::vZero;
    /// From there towards the first shape's centre.
    math::Vector3 normal = math::vZero;
    /// Between the surfaces; negative when they overlap.
    float distance = math::infinity;
    /// The second shape.
    ShapePtr shape;
};

/// Receives the contacts of a query, and may narrow the search by lowering `maxDistance`.
class PointCollector {
public:
    virtual ~PointCollector() = default;

    virtual void reset() { maxDistance = math::infinity; }
    virtual void addContact(Contact const& contact) = 0;

    float maxDistance = math::infinity;
};

/// Keeps the closest contact.
class ClosestPointCollector final : public PointCollector {
public:
    /// The contact names `ownShape` for as long as there is none.
    explicit ClosestPointCollector(ShapePtr const& ownShape = nullptr);

    void reset() override;
    void addContact(Contact const& contact) override;

    bool hasContact() const { return _hasContact; }
    Contact const& getContact() const { return _best; }

private:
    ShapePtr _ownShape;
    bool _hasContact = false;
    Contact _best;
};

} // namespace coll
