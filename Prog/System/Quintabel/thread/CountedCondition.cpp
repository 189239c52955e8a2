/*
 * Counts signals under the lock, and each wait that succeeds takes one off, so a signal sent
 * before the wait isn't lost.
 */
#include "thread/CountedCondition.h"

#include <algorithm>

namespace thread {

void CountedCondition::signal() {
    ScopedLock lock(_lock);
    ++_count;
    _signalled.signal();
}

void CountedCondition::wait() {
    ScopedLock lock(_lock);
    _signalled.wait(_lock, [this] { return _count > 0; });
    --_count;
}

bool CountedCondition::timedWait(uint64_t microseconds) {
    // 1500 becomes 2, so the wait isn't cut short; the cap below keeps the narrowing from
    // wrapping.
    uint64_t const milliseconds = microseconds / 1000 + (microseconds % 1000 != 0);
    auto const limit = static_cast<uint32_t>(std::min<uint64_t>(milliseconds, UINT32_MAX));

    ScopedLock lock(_lock);
    if (!_signalled.waitFor(_lock, limit, [this] { return _count > 0; })) {
        return false;
    }
    --_count;
    return true;
}

} // namespace thread
