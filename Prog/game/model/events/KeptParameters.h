#pragma once

#include "game/model/Nodes.h"

#include <functional>
#include <vector>

namespace model::events {

/// The parameter `name` of an event. One of another kind makes way for it. Null when the pool is exhausted,
/// and when an observer deletes the event.
template <class Node>
Node* parameterOf(IntNode& event, char const* name) {
    BaseNode::UseScope const inUse(event);
    BaseNode* const existing = event.lookup(name);
    if (existing && !nodeCast<Node>(existing)) {
        event.delSub(existing);
    }
    return getOrCreateSub<Node>(&event, name);
}

/// What an event's parameters were when this was made. Empty by default.
class KeptParameters {
public:
    KeptParameters() = default;
    explicit KeptParameters(IntNode& event);

    /// Puts them back, if the event still exists, without telling anybody of the values. Once only.
    void restore();

private:
    template <class Node, class Value>
    void _keep(BaseNode* parameter);

    cstl::WeakPtr<IntNode> _event;
    std::vector<std::function<void(IntNode&)>> _restorers;
};

} // namespace model::events
