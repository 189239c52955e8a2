#pragma once

#include "sound2/streamer/StreamerResource.h"

#include <atomic>
#include <optional>
#include <span>

namespace sound2 {

/// The arena of chunk slots, and what each holds. This is where the three parties meet, without a lock:
///
///     free --reserve--> loading --finishLoad--> loaded <--acquire, release--> held by readers
///      ^   (streamer)      |      (loader)        |
///      |                   v failLoad             |
///      +----tryEvict---- failed    <--------------+ tryEvict (streamer)
class ChunkStore {
public:
    using Slot = uint16_t;
    static constexpr Slot slotCount = 1024;

    ChunkStore();

    std::span<std::byte, streamChunkSize> data(Slot slot) { return _arena[slot]; }

    void reserve(Slot slot) { _records[slot] = {noAddress, loading}; }
    void finishLoad(Slot slot, uint32_t address) { _records[slot] = {address, 0}; }
    void failLoad(Slot slot) { _records[slot] = {noAddress, failed}; }

    bool hasFailed(Slot slot) const { return _records[slot].load().state == failed; }

    /// Loaded, and held by nobody.
    bool isIdle(Slot slot) const { return _records[slot].load().state == 0; }

    /// False while the slot is loading or held.
    bool tryEvict(Slot slot);

    /// Holds the slot that has this chunk, if there is one. The search begins at `hint`.
    std::optional<Slot> acquire(uint32_t address, Slot hint);
    void release(Slot slot);

private:
    static constexpr uint32_t noAddress = UINT32_MAX;

    // Any other state is the number of a loaded slot's readers.
    static constexpr uint32_t vacant = UINT32_MAX;
    static constexpr uint32_t loading = UINT32_MAX - 1;
    static constexpr uint32_t failed = UINT32_MAX - 2;

    /// Changed only as a whole, so that a reader can't take a slot that has just been given to another chunk.
    struct alignas(uint64_t) Record {
        uint32_t address;
        uint32_t state;
    };

    std::atomic<Record> _records[slotCount];
    alignas(16) std::byte _arena[slotCount][streamChunkSize];
};

} // namespace sound2
