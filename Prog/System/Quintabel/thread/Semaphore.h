#pragma once

#include "thread/Condition.h"

#include <atomic>
#include <cstdint>

namespace thread {

/// A gate that releases the threads waiting at that moment. A signal is not remembered: whoever arrives later
/// waits for the next one. To wait for a state without missing its change, use Condition.
class Semaphore {
public:
    void wait();
    void signalAll();

    /// The threads that the next signal would release.
    uint32_t getWaiterCount() const;

private:
    mutable CriticalSection _lock;
    Condition _gate;
    std::atomic<uint64_t> _arrivals{0};
    uint64_t _released = 0;
};

} // namespace thread
