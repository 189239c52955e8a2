#pragma once

#include "thread/CountedCondition.h"
#include "thread/ThreadObject.h"
#include "tq/Mode.h"

#include <atomic>
#include <optional>

namespace tq::transport {

/// The base of the modes in which threads claim room in a ring without a lock, and one writer thread moves
/// the bytes to the pipe. A thread that finds the ring full waits. A record's header depends only on its own
/// thread's history.
///
/// Positions count all bytes ever claimed, and wrap at 32 bits; the low 16 are the offset in the ring.
class RingMode : public Mode, protected thread::ThreadObject {
public:
    uint8_t headerVariant() const final { return 2; }
    bool write(Record const& record) final;

protected:
    RingMode(Pipe& pipe, char const* threadName);

    /// For the end of the derived constructor. Returns once the thread has passed its own start-up record.
    void _startWriter();

    /// Claims room for a record, and gives the position of its first byte; nothing when it can never fit.
    virtual std::optional<uint32_t> _reserve(uint32_t size) = 0;
    virtual void _commit(uint32_t position, uint32_t size) = 0;

    /// The writer thread's work, until the mode is destroyed.
    virtual void _deliver() = 0;

    /// Waits for `size` bytes. The writer frees room only in multiples of `freeingUnit`, counted from the
    /// ring's start.
    std::optional<uint32_t> _claim(uint32_t size, uint32_t freeingUnit);

    // For the writer thread.
    void _writeToPipe(uint32_t position, uint32_t size);
    uint32_t _oldestPosition() const { return _limit.load(std::memory_order_relaxed) - bufferSize; }
    void _freeOldest(uint32_t size) { _limit.fetch_add(size, std::memory_order_release); }

    std::byte* _at(uint32_t position) { return &_ring[position % bufferSize]; }

    std::atomic<bool> _isStopping = false;

private:
    void run() final;
    void _copyIn(uint32_t position, cstl::Bytes bytes);

    Pipe& _pipe;
    uint32_t const _streamNumber;
    std::atomic<uint32_t> _nextThreadIndex = 1;
    thread::CountedCondition _writerIsRunning;

    alignas(cacheLineSize) std::atomic<uint32_t> _head = 0;
    alignas(cacheLineSize) std::atomic<uint32_t> _limit = bufferSize;
    alignas(cacheLineSize) std::byte _ring[bufferSize];
};

} // namespace tq::transport
