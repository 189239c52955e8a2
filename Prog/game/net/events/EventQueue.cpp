#include "game/net/events/EventQueue.h"

namespace net {

void EventQueue::post(Event event) {
    thread::ScopedLock const lock(_lock);
    if (!_isClosed) {
        _waiting.push_back(std::move(event));
    }
}

void EventQueue::deliver() {
    if (std::exchange(_isDelivering, true)) {
        return;
    }
    for (Event& event : _takeAll()) {
        if (_isClosed) {
            break;
        }
        // It may hold a whole download, so it goes as soon as it has run.
        std::exchange(event, nullptr)();
    }
    _isDelivering = false;
}

void EventQueue::close() {
    {
        thread::ScopedLock const lock(_lock);
        _isClosed = true;
    }
    _takeAll();
}

std::vector<EventQueue::Event> EventQueue::_takeAll() {
    thread::ScopedLock const lock(_lock);
    return std::exchange(_waiting, {});
}

} // namespace net
