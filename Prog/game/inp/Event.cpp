#include "game/inp/Event.h"

#include "game/inp/EventGroup.h"

#include <utility>

namespace inp {

EVENT::EVENT(EVENT_GROUP* group) : _group(group) {
    _group->_adopt(this);
}

EVENT::~EVENT() {
    _group->_forget(this);
}

bool EVENT::refresh() {
    // Stamped first, so that a cycle of events ends here.
    if (std::exchange(_evaluatedFrame, _group->_frameNumber) != _group->_frameNumber) {
        evaluate(_group->_timeStep);
    }
    return state;
}

} // namespace inp
