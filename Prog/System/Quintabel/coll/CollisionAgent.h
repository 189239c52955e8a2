#pragma once

#include "coll/PointCollector.h"

namespace coll {

class AgentTable;

struct QueryContext {
    /// The largest separation that counts as a contact.
    float maxDistance;
    AgentTable const* agents;
};

/// Finds the contacts between two kinds of shape. Agents have no state.
class CollisionAgent : public cstl::RefObject {
public:
    virtual void collide(ShapePtr const& a, ShapePtr const& b, QueryContext const& context,
                         PointCollector& collector) const = 0;
};

/// The agent for each ordered pair of shape types. A pair without one has no contacts.
class AgentTable {
public:
    using AgentPtr = cstl::RefPtr<CollisionAgent>;

    void set(Shape::Type a, Shape::Type b, AgentPtr const& agent) { _agents[a][b] = agent; }
    /// For every pair that has this type on either side.
    void setAll(Shape::Type type, AgentPtr const& agent);
    CollisionAgent const* find(Shape::Type a, Shape::Type b) const { return _agents[a][b].get(); }

    /// Hands the pair to its agent, if it has one.
    void collide(ShapePtr const& a, ShapePtr const& b, QueryContext const& context,
                 PointCollector& collector) const;

private:
    AgentPtr _agents[Shape::TypeCount][Shape::TypeCount];
};

} // namespace coll
