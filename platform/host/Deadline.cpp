/*
 * Enters a deadline in the event loop's list only when it isn't set yet, so setting it again moves
 * its time and turn without listing it twice.
 */
#include "platform/host/Deadline.h"

#include "platform/host/EventLoop.h"

namespace platform {

Deadline::~Deadline() {
    cancel();
    if (_runningAs) {
        *_runningAs = nullptr;
    }
}

void Deadline::setAt(Clock::time_point due) {
    EventLoop& loop = EventLoop::instance();
    if (!_isSet) {
        loop._deadlines.push_back(this);
    }
    _isSet = true;
    _due = due;
    _turn = loop._turn;
}

void Deadline::cancel() {
    if (_isSet) {
        std::erase(EventLoop::instance()._deadlines, this);
        _isSet = false;
    }
}

} // namespace platform
