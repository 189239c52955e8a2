#pragma once

#include <cstdint>

// What the calling thread can do by itself.
namespace thread {

/// Unique among running threads, and never 0.
using ThreadId = uintptr_t;

ThreadId getCurrentThreadId();

/// These sleep for the whole time, whatever signals arrive.
void sleep(uint32_t milliseconds);
void sleepMicroseconds(uint64_t microseconds);

} // namespace thread
