#pragma once

#include "thread/CriticalSection.h"

#include <cstdint>

namespace thread {

/// A condition variable. A waiter holds the critical section exactly once: waiting undoes only one lock.
class Condition {
public:
    constexpr Condition() = default;
    Condition(Condition const&) = delete;
    Condition& operator=(Condition const&) = delete;
    ~Condition() { pthread_cond_destroy(&_condition); }

    template <class Predicate>
    void wait(CriticalSection& held, Predicate isReady) {
        while (!isReady()) {
            pthread_cond_wait(&_condition, &held._mutex);
        }
    }

    /// False when the time ran out first.
    template <class Predicate>
    bool waitFor(CriticalSection& held, uint32_t milliseconds, Predicate isReady) {
        timespec const deadline = _deadlineIn(milliseconds);
        while (!isReady()) {
            if (!_waitUntil(held, deadline)) {
                return isReady();
            }
        }
        return true;
    }

    void signal() { pthread_cond_signal(&_condition); }
    void signalAll() { pthread_cond_broadcast(&_condition); }

private:
    static timespec _deadlineIn(uint32_t milliseconds);
    bool _waitUntil(CriticalSection& held, timespec const& deadline);

    pthread_cond_t _condition = PTHREAD_COND_INITIALIZER;
};

} // namespace thread
