/*
 * Dispatches a pair of shapes by using their two types as indices into a square table.
 */
#include "coll/CollisionAgent.h"

namespace coll {

// Overwrites what was set before, so agents for single pairs of this type must be set afterwards.
void AgentTable::setAll(Shape::Type type, AgentPtr const& agent) {
    for (int other = 0; other < Shape::TypeCount; ++other) {
        _agents[type][other] = _agents[other][type] = agent;
    }
}

void AgentTable::collide(ShapePtr const& a, ShapePtr const& b, QueryContext const& context,
                         PointCollector& collector) const {
    if (CollisionAgent const* const agent = find(a->getType(), b->getType())) {
        agent->collide(a, b, context, collector);
    }
}

} // namespace coll
