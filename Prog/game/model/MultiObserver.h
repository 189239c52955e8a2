#pragma once

#include "game/model/Observer.h"

namespace model {

/// Watches any number of nodes, by placing a servant on each. A node is watched until it or this object ends.
class MultiObserver {
public:
    MultiObserver() = default;
    virtual ~MultiObserver();

    /// With `recursive`, also watches the node's present subtree and each node that is added below it later,
    /// though not the children that such a node brings along.
    void attach(BaseNode* node, bool recursive);

    virtual void onEvent(BaseNode* subject, EventCode code) = 0;

private:
    class Servant;

    void _addServant(BaseNode& node, bool recursive);

    cstl::SafeExclusiveBDList<Servant, MultiObserver> _servants;
};

} // namespace model
