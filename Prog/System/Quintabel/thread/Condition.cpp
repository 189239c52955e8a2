/*
 * Turns a relative time into one absolute deadline on the monotonic clock, so that repeated
 * wake-ups don't lengthen a wait and changes to the wall clock don't disturb it.
 */
#include "thread/Condition.h"

#include <ctime>

namespace thread {

timespec Condition::_deadlineIn(uint32_t milliseconds) {
    constexpr long nanosecondsPerSecond = 1'000'000'000;
    timespec deadline;
    clock_gettime(CLOCK_MONOTONIC, &deadline);
    // At 0.7 s past a second, 1500 ms gives 1,200,000,000 here: one second is carried and
    // 200,000,000 stay.
    long const nanoseconds = deadline.tv_nsec + static_cast<long>(milliseconds % 1000) * 1'000'000;
    deadline.tv_sec += static_cast<time_t>(milliseconds / 1000) + nanoseconds / nanosecondsPerSecond;
    deadline.tv_nsec = nanoseconds % nanosecondsPerSecond;
    return deadline;
}

bool Condition::_waitUntil(CriticalSection& held, timespec const& deadline) {
    return pthread_cond_clockwait(&_condition, &held._mutex, CLOCK_MONOTONIC, &deadline) == 0;
}

} // namespace thread
