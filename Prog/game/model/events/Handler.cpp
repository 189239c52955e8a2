/*
 * Passes a change of the observed node on to handleEvent() once each filter has accepted it;
 * without filters each change passes. The first refusal ends the check.
 */
#include "game/model/events/Handler.h"

namespace model::events {

Handler::~Handler() {
    for (BaseFilter& filter : _filters) {
        delFilter(&filter);
    }
}

void Handler::addFilter(BaseFilter* filter) {
    if (filter && !filter->isLinked()) {
        _filters.push_back(*filter);
    }
}

void Handler::delFilter(BaseFilter* filter) {
    // A filter that is in no list is destroyed as well, so the caller must not use it afterwards.
    if (filter && (!filter->isLinked() || _filters.contains(*filter))) {
        mem::destroy(pool(), filter);
    }
}

void Handler::onEvent(BaseNode* subject, EventCode code) {
    if (code != Event_OnChange) {
        return;
    }
    for (BaseFilter const& filter : _filters) {
        if (!filter.accept(subject)) {
            return;
        }
    }
    handleEvent(subject);
}

} // namespace model::events
