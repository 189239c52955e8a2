/*
 * Changes a slot's address and state in one atomic exchange, so a reader and an eviction can't
 * both win it.
 */
#include "sound2/streamer/ChunkStore.h"

namespace sound2 {

ChunkStore::ChunkStore() {
    for (auto& record : _records) {
        record = {noAddress, vacant};
    }
}

bool ChunkStore::tryEvict(Slot slot) {
    Record record = _records[slot];
    return (record.state == 0 || record.state == failed) &&
           _records[slot].compare_exchange_strong(record, {noAddress, vacant});
}

std::optional<ChunkStore::Slot> ChunkStore::acquire(uint32_t address, Slot hint) {
    for (uint32_t step = 0; step < slotCount; ++step) {
        Slot const slot = (hint + step) % slotCount;
        Record record = _records[slot].load(std::memory_order_relaxed);
        while (record.address == address) {
            // A failed exchange reloads the record, and the loop tests the address again before
            // another try, so a slot evicted meanwhile isn't held by mistake.
            if (_records[slot].compare_exchange_weak(record, {address, record.state + 1})) {
                return slot;
            }
        }
    }
    return std::nullopt;
}

void ChunkStore::release(Slot slot) {
    Record record = _records[slot];
    while (!_records[slot].compare_exchange_weak(record, {record.address, record.state - 1})) {
    }
}

} // namespace sound2
