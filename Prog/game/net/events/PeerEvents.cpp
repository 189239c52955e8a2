/*
 * Meters a peer's events on their way through the queue: `postReceived` adds to `_waitingBytes`,
 * blocking while it is full, and the queued wrapper subtracts the same size when it runs.
 */
#include "game/net/events/PeerEvents.h"

namespace net {

void PeerEvents::postReceived(size_t size, EventQueue::Event event) {
    constexpr size_t entrySize = 32;
    size += entrySize;
    {
        thread::ScopedLock const lock(_lock);
        // The new size isn't tested, so even a huge event gets in: at 65535 waiting bytes, one of
        // 100 still passes and makes 65667.
        _changed.wait(_lock, [this] { return _waitingBytes < maxWaitingBytes || !_mayWait || _isDropped; });
        _waitingBytes += size;
    }
    _post(size, std::move(event));
}

void PeerEvents::_post(size_t size, EventQueue::Event event) {
    _queue.post([self = cstl::RefPtr(this), size, event = std::move(event)] {
        if (self->_take(size)) {
            event();
        }
    });
}

bool PeerEvents::_take(size_t size) {
    thread::ScopedLock const lock(_lock);
    _waitingBytes -= size;
    _changed.signalAll();
    return !_isDropped;
}

void PeerEvents::setMayWait(bool mayWait) {
    thread::ScopedLock const lock(_lock);
    _mayWait = mayWait;
    _changed.signalAll();
}

void PeerEvents::drop() {
    thread::ScopedLock const lock(_lock);
    _isDropped = true;
    _changed.signalAll();
}

} // namespace net
