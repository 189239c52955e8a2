#pragma once

#include "cstl/PriorityQueuePooled.h"
#include "cstl/RingDequeFixed.h"
#include "cstl/Singleton.h"
#include "cstl/VectorFixArray.h"
#include "sound2/streamer/LoadTasksQueue.h"

#include <vector>

namespace sound2 {

/// Decides which chunks of the held resources are in memory.
///
/// A chunk's distance is how far it lies ahead of the nearest reader, or of its resource's beginning. Each
/// update sweeps the held resources in address order, loads the nearest missing chunks with all that the same
/// reads can bring and, once the arena is full, evicts farther ones for them. Readers and holders on any
/// thread reach it through a queue; the rest is for the updating thread.
class StreamerCommon : public cstl::Singleton<StreamerCommon> {
public:
    static void init(char const* chunksPath) { createInstance(chunksPath); }

    /// All cursors must be closed, and the resources that were held must still exist.
    static void term() { destroyInstance(); }

    explicit StreamerCommon(char const* chunksPath);
    ~StreamerCommon();

    void update();

    /// The first step of an update, alone.
    void applyEvents();

    void postHoldersChanged(StreamerResource& resource) {
        _events.tryPush({Event::HoldersChanged, 0, &resource});
    }
    void postReaderMark(uint32_t address) { _events.tryPush({Event::ReaderMark, address, nullptr}); }
    void postReaderAdvanced(uint32_t from) { _events.tryPush({Event::ReaderAdvanced, from, nullptr}); }
    void postReaderLeft(uint32_t address) { _events.tryPush({Event::ReaderLeft, address, nullptr}); }

    /// Whether the file doesn't have the chunk, or failed to give it twice in a row.
    bool isUnreadable(uint32_t address) const {
        return address >= _failureCounts.size() || _failureCounts[address] > 1;
    }

    ChunkStore& store() { return _store; }
    StreamerCommon_LoadTasksQueue const& loader() const { return _loader; }

    uint32_t activeResourceCount() const { return _activeList.size(); }
    uint32_t readerCount() const { return _readerMarks.size(); }
    uint32_t freeSlotCount() const { return _freeSlots.size(); }
    uint32_t usedSlotCount() const { return _chunks.size(); }

private:
    using Slot = ChunkStore::Slot;

    static constexpr uint32_t eventCapacity = 2144;
    static constexpr uint32_t maxRequests = StreamerCommon_LoadTasksQueue::capacity;

    struct Event {
        enum Type { HoldersChanged, ReaderMark, ReaderAdvanced, ReaderLeft } type;
        uint32_t address;
        StreamerResource* resource;
    };

    /// A chunk that is loaded or on its way.
    struct Chunk {
        uint32_t address;
        Slot slot;
        bool isWanted;
    };

    /// A chunk to load or to evict. The most urgently needed one is the least.
    struct Request {
        uint32_t distance;
        uint32_t address;

        auto operator<=>(Request const&) const = default;
    };

    using Requests = cstl::VectorFixArray<Request, maxRequests>;

    /// Wanted chunks that are read one after the other.
    struct Stretch {
        Request requestFor(uint32_t address) const { return {firstDistance + address - first, address}; }

        uint32_t first;
        uint32_t end;
        uint32_t firstDistance;
    };

    void _updateActivity(StreamerResource& resource);
    void _addMark(uint32_t address);
    void _removeMark(uint32_t address);

    /// In address order, and without overlaps.
    template <class Action>
    void _forEachStretch(Action const& action) const;

    void _sweep();
    void _sweepStretch(Stretch const& stretch);
    void _reclaimUnwantedSlots();
    void _scheduleLoads();
    Requests _chooseWindows() const;
    Requests _chooseLoads();
    bool _evictFor(Request const& load, Requests& proposals);
    Chunk* _findChunk(uint32_t address);
    bool _isDue(uint32_t address) const;

    ChunkStore _store;
    StreamerCommon_LoadTasksQueue _loader;
    MTSafeQueue<Event, eventCapacity> _events;

    // These three are sorted by address.
    cstl::ExclusiveBidirectionalList<StreamerResource> _activeList;
    cstl::VectorFixArray<uint32_t, eventCapacity> _readerMarks;
    cstl::VectorFixArray<Chunk, ChunkStore::slotCount> _chunks;

    cstl::RingDequeFixed<Slot, ChunkStore::slotCount> _freeSlots;

    /// For each chunk of the file, how often it could not be read since it last could.
    std::vector<uint8_t> _failureCounts;
    uint32_t _updateCount = 0;

    // What a sweep finds: the nearest missing chunks, and the farthest idle ones.
    cstl::PriorityQueuePooled<Request> _loadRequests;
    cstl::PriorityQueuePooled<Request, std::greater<>> _unloadProposals;
};

} // namespace sound2
