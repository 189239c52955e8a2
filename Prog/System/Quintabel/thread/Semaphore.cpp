#include "thread/Semaphore.h"

namespace thread {

// Waiters draw tickets rather than share a count, so a latecomer cannot take a release meant for another.
void Semaphore::wait() {
    uint64_t const ticket = _arrivals++;
    ScopedLock const lock(_lock);
    _gate.wait(_lock, [&] { return ticket < _released; });
}

void Semaphore::signalAll() {
    ScopedLock const lock(_lock);
    _released = _arrivals;
    _gate.signalAll();
}

uint32_t Semaphore::getWaiterCount() const {
    ScopedLock const lock(_lock);
    return static_cast<uint32_t>(_arrivals - _released);
}

} // namespace thread
