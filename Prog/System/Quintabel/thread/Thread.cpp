/*
 * Identifies threads by their pthread handle and builds both sleeps on nanosleep, with
 * milliseconds converted to microseconds first.
 */
#include "thread/Thread.h"

#include <cerrno>
#include <ctime>
#include <pthread.h>

namespace thread {

ThreadId getCurrentThreadId() {
    return static_cast<ThreadId>(pthread_self());
}

void sleep(uint32_t milliseconds) {
    sleepMicroseconds(uint64_t{milliseconds} * 1000);
}

void sleepMicroseconds(uint64_t microseconds) {
    constexpr uint64_t microsecondsPerSecond = 1'000'000;
    timespec remaining{};
    remaining.tv_sec = static_cast<time_t>(microseconds / microsecondsPerSecond);
    remaining.tv_nsec = static_cast<long>(microseconds % microsecondsPerSecond) * 1000;
    // An interrupted call writes back the time left, so the next turn sleeps only that; another
    // error ends the loop.
    while (nanosleep(&remaining, &remaining) != 0 && errno == EINTR) {
    }
}

} // namespace thread
