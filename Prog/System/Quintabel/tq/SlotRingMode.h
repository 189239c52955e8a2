#pragma once

#include "tq/RingMode.h"

namespace tq::transport {

/// The mode "ai": each record has a slot in the ring and goes to the pipe by itself, in the order of the
/// commits.
class SlotRingMode final : public RingMode {
public:
    explicit SlotRingMode(Pipe& pipe);
    ~SlotRingMode() override;

private:
    /// Stands before each record, and links it into the stack of committed slots.
    struct SlotHeader {
        uint32_t next;
        uint32_t recordSize;
    };

    /// Slots are whole multiples of this, so a header never wraps around the ring's end.
    static constexpr uint32_t unit = sizeof(SlotHeader);

    /// No slot lies at an odd position.
    static constexpr uint32_t noSlot = 1;

    static uint32_t _slotSize(uint32_t recordSize) { return (unit + recordSize + unit - 1) / unit * unit; }
    SlotHeader& _header(uint32_t slot) { return *reinterpret_cast<SlotHeader*>(_at(slot)); }
    uint32_t& _writtenSize(uint32_t slot) { return _writtenSizes[slot % bufferSize / unit]; }

    std::optional<uint32_t> _reserve(uint32_t size) override;
    void _commit(uint32_t position, uint32_t size) override;
    void _deliver() override;

    /// False when there was nothing to write.
    bool _writeCommittedSlots();

    alignas(cacheLineSize) std::atomic<uint32_t> _newestCommitted = noSlot;

    /// The writer's note of the slots that it can't free yet, because an older one is still being filled.
    alignas(cacheLineSize) uint32_t _writtenSizes[bufferSize / unit] = {};
};

} // namespace tq::transport
