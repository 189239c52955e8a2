#pragma once

#include "thread/Condition.h"

#include <cstdint>

namespace thread {

/// A counting semaphore: a signal is remembered until a waiter takes it.
class CountedCondition {
public:
    void signal();

    /// Takes one signal, waiting for it if need be.
    void wait();

    /// False when the time ran out before a signal could be taken.
    bool timedWait(uint64_t microseconds);

private:
    CriticalSection _lock;
    Condition _signalled;
    int32_t _count = 0;
};

} // namespace thread
