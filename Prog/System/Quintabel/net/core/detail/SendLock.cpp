/*
 * Gathers the links that end under this thread's nested locks in the outermost one, which notifies
 * them after unlocking.
 */
#include "net/core/detail/SendLock.h"

namespace net::core::detail {

SendLock::SendLock(thread::CriticalSection& lock) : _lock(lock) {
    _lock.lock();
    if (!_outermost) {
        _outermost = this;
    }
}

SendLock::~SendLock() {
    _lock.unlock();
    if (_outermost != this) {
        return;
    }
    // Cleared first, so a SendLock taken inside a notice becomes outermost itself.
    _outermost = nullptr;
    for (auto const& link : _endedLinks) {
        link->notifyDisconnected();
    }
}

bool SendLock::postponeNotice(GenericLink& link) {
    if (_outermost) {
        _outermost->_endedLinks.emplace_back(&link);
    }
    return _outermost != nullptr;
}

} // namespace net::core::detail
