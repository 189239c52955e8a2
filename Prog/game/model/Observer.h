#pragma once

#include "cstl/SafeExclusiveBDList.h"

#include <cstdint>

namespace model {

class BaseNode;

/// What an observer is told. The first three concern the observed node, the others one of its direct
/// children.
enum EventCode : uint32_t {
    Event_OnAdd,
    Event_OnChange,
    Event_OnDelete,
    Event_OnSubAdd,
    Event_OnSubChange,
    Event_OnSubDelete,
};

/// Watches one node; see BaseNode::addObserver. It belongs to its creator, and leaves the node when either
/// ends.
class Observer : public cstl::SafeExclusiveBDList<Observer>::Item {
public:
    virtual ~Observer() = default;

    /// May change the tree and the observers in any way, and may destroy this observer.
    virtual void onEvent(BaseNode* subject, EventCode code) = 0;
};

} // namespace model
