#pragma once

#include "thread/Condition.h"

namespace thread {

/// A signal that is remembered: every post lets exactly one wait through, now or later.
class CountedCondition {
public:
    constexpr explicit CountedCondition(uint32_t initialCount = 0) : _count(initialCount) {}

    void post() {
        ScopedLock const guard(_lock);
        ++_count;
        _posted.signal();
    }

    void wait() {
        ScopedLock const guard(_lock);
        _posted.wait(_lock, [this] { return _count > 0; });
        --_count;
    }

    /// False when the time ran out first. It is rounded up to whole milliseconds.
    bool timedWait(uint64_t microseconds) {
        auto const milliseconds = static_cast<uint32_t>((microseconds + 999) / 1000);
        ScopedLock const guard(_lock);
        if (!_posted.waitFor(_lock, milliseconds, [this] { return _count > 0; })) {
            return false;
        }
        --_count;
        return true;
    }

private:
    CriticalSection _lock;
    Condition _posted;
    uint32_t _count;
};

} // namespace thread
