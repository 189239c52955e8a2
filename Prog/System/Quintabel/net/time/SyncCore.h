#pragma once

#include "mem/PoolArray.h"
#include "net/core/Clock.h"
#include "thread/CriticalSection.h"

namespace net::time {

/// Estimates a remote clock from question-and-answer samples, trusting those with the shortest round trips.
/// Times are microseconds. Any thread may use it.
class SyncCore {
public:
    static constexpr uint32_t notSynchronised = 0xFFFFFFFF;

    /// Remembers the last `capacity` samples, and at least one.
    explicit SyncCore(uint32_t capacity, core::Clock clock = core::engineClock);

    /// The answer's `remoteTime` is taken to lie halfway between the two local times.
    void addSample(uint64_t sendTime, uint64_t receiveTime, uint64_t remoteTime);

    /// The remote clock; 0 before the first sample. It stands still rather than run backwards.
    uint64_t now();

    /// The longest round trip that the estimate rests on, or `notSynchronised`.
    uint32_t precision() const { return _referenceRoundTrip; }
    bool isSynchronised() const { return precision() != notSynchronised; }

    /// Writes the estimate and the history to the log.
    void dump();

private:
    struct Sample {
        int64_t offset;
        uint32_t roundTrip;
    };

    void _estimate();
    void _dumpHistory() const;

    core::Clock const _clock;
    thread::CriticalSection _lock;
    mem::PoolArray<Sample> _history;
    size_t _writeIndex = 0;
    std::atomic<uint32_t> _referenceRoundTrip = notSynchronised;
    int64_t _offset = 0; ///< remote minus local
    uint64_t _lastReportedTime = 0;
};

} // namespace net::time
