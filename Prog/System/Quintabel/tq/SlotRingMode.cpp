#include "tq/SlotRingMode.h"

#include "thread/Thread.h"

namespace tq::transport {

SlotRingMode::SlotRingMode(Pipe& pipe) : RingMode(pipe, "tq-AI_Thread") {
    _startWriter();
}

SlotRingMode::~SlotRingMode() {
    _isStopping = true;
    wait();
}

std::optional<uint32_t> SlotRingMode::_reserve(uint32_t size) {
    std::optional<uint32_t> const slot = _claim(_slotSize(size), unit);
    return slot ? std::optional(*slot + unit) : std::nullopt;
}

void SlotRingMode::_commit(uint32_t position, uint32_t size) {
    uint32_t const slot = position - unit;
    uint32_t next = _newestCommitted.load(std::memory_order_relaxed);
    do {
        _header(slot) = {next, size};
    } while (!_newestCommitted.compare_exchange_weak(next, slot, std::memory_order_release));
}

void SlotRingMode::_deliver() {
    constexpr uint32_t shortestNapMicroseconds = 3;
    constexpr uint32_t longestNapMicroseconds = 50000;
    for (uint32_t nap = shortestNapMicroseconds; !_isStopping;) {
        if (_writeCommittedSlots()) {
            nap = shortestNapMicroseconds;
        } else {
            thread::sleepMicroseconds(nap);
            nap = std::min(nap + nap / 2, longestNapMicroseconds);
        }
    }
    _writeCommittedSlots();
}

bool SlotRingMode::_writeCommittedSlots() {
    uint32_t oldest = noSlot;
    for (uint32_t slot = _newestCommitted.exchange(noSlot, std::memory_order_acquire); slot != noSlot;) {
        uint32_t const older = std::exchange(_header(slot).next, oldest);
        oldest = std::exchange(slot, older);
    }
    for (uint32_t slot = oldest; slot != noSlot; slot = _header(slot).next) {
        _writeToPipe(slot + unit, _header(slot).recordSize);
        _writtenSize(slot) = _slotSize(_header(slot).recordSize);
    }

    uint32_t freed = 0;
    while (uint32_t const size = std::exchange(_writtenSize(_oldestPosition() + freed), 0)) {
        freed += size;
    }
    _freeOldest(freed);
    return oldest != noSlot;
}

} // namespace tq::transport
