#pragma once

#include "coll/CollisionAgent.h"
#include "coll/SweepAndPruneShape.h"
#include "cstl/Singleton.h"

namespace coll {

/// All the shapes that queries are asked of. Placed spheres are kept in a sweep-and-prune set, and have
/// contacts only with those that the last `update` paired them with. The game makes no world.
class World : public cstl::Singleton<World> {
public:
    World();

    /// Until then no pair of shapes has contacts.
    void initAgents();
    AgentTable const& getAgents() const { return _agents; }

    void addShape(ShapePtr const& shape);
    void removeShape(ShapePtr const& shape) { _containerFor(*shape).removeShape(shape); }

    /// Recomputes the world transforms outside the set of spheres, and that set's pairs.
    void update();

    bool raycast(RayQuery const& query, RayResult& result) const { return _root->raycast(query, result); }
    void getClosestPoints(ShapePtr const& shape, QueryContext const& context,
                          PointCollector& collector) const;

private:
    ShapeContainer& _containerFor(Shape& shape) const;

    cstl::RefPtr<ListShape> _root = new ListShape;
    cstl::RefPtr<SweepAndPruneShape> _spheres = new SweepAndPruneShape;
    AgentTable _agents;
};

} // namespace coll
