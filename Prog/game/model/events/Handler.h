#pragma once

#include "game/model/events/Filters.h"

namespace model::events {

/// Reacts to one event, when all its filters accept it; see Dispatcher::registerHandler.
class Handler : public Observer {
public:
    ~Handler() override;

    /// Takes the filter over. One that a handler holds already is ignored.
    void addFilter(BaseFilter* filter);

    /// Destroys the filter, unless another handler holds it.
    void delFilter(BaseFilter* filter);

    /// The event's parameters are the children of its node.
    virtual void handleEvent(BaseNode* eventNode) = 0;

private:
    void onEvent(BaseNode* subject, EventCode code) final;

    cstl::SafeExclusiveBDList<BaseFilter> _filters;
};

} // namespace model::events
