#pragma once

#include "cstl/RingDequeFixed.h"
#include "thread/CriticalSection.h"
#include "tq/Mode.h"

namespace tq::transport {

/// The modes "bi" and "bif": each thread writes its record to the pipe itself, under one lock. With a flush
/// after every record, the capture is complete even when the program crashes.
class LockedMode final : public Mode {
public:
    LockedMode(Pipe& pipe, bool flushesEachRecord) : _pipe(pipe), _flushesEachRecord(flushesEachRecord) {}

    uint8_t headerVariant() const override { return 1; }
    bool write(Record const& record) override;

private:
    /// How many introductions ago the thread was introduced, from 1; 0 when it has to be introduced.
    uint8_t _findThread(uint32_t threadId) const;

    Pipe& _pipe;
    bool _flushesEachRecord;

    thread::CriticalSection _lock;
    cstl::RingDequeFixed<uint32_t, UINT8_MAX> _introducedThreads; ///< newest first
    uint64_t _lastTime = 0;
    std::byte _buffer[bufferSize];
};

} // namespace tq::transport
