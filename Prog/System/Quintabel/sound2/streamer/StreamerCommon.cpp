#include "sound2/streamer/StreamerCommon.h"

#include <algorithm>

namespace sound2 {
namespace {

constexpr uint32_t chunksPerRead = StreamerCommon_LoadTasksQueue::chunksPerRead;

/// The distance of a resource's first chunk when nobody is reading it. It is not 0 so that, in a bank with
/// more sounds than there are slots, the beginnings of silent sounds give way to the sounds that are playing.
constexpr uint32_t idleBeginningDistance = chunksPerRead;

/// A full heap keeps the requests that come first under its order. False when this one is not among them.
template <class T, class Compare>
bool offer(cstl::PriorityQueuePooled<T, Compare>& heap, T const& request) {
    if (heap.full()) {
        if (!Compare()(request, heap.top())) {
            return false;
        }
        heap.pop();
    }
    heap.push(request);
    return true;
}

} // namespace

StreamerCommon::StreamerCommon(char const* chunksPath) : _loader(chunksPath, _store) {
    for (Slot slot = 0; slot < ChunkStore::slotCount; ++slot) {
        _freeSlots.push_back(slot);
    }
    _loadRequests.setCapacity(maxRequests);
    _unloadProposals.setCapacity(maxRequests);
}

StreamerCommon::~StreamerCommon() {
    _activeList.clear();
}

void StreamerCommon::update() {
    applyEvents();
    _sweep();
    _reclaimUnwantedSlots();
    if (_loader.isOpen()) {
        _scheduleLoads();
    }
}

void StreamerCommon::applyEvents() {
    while (std::optional<Event> const event = _events.tryPop()) {
        switch (event->type) {
        case Event::HoldersChanged:
            _updateActivity(*event->resource);
            break;
        case Event::ReaderMark:
            _addMark(event->address);
            break;
        case Event::ReaderAdvanced:
            _removeMark(event->address);
            _addMark(event->address + 1);
            break;
        case Event::ReaderLeft:
            _removeMark(event->address);
            break;
        }
    }
}

// Events from different threads may arrive out of order, so the count decides and not the event.
void StreamerCommon::_updateActivity(StreamerResource& resource) {
    if (!resource.isHeld()) {
        _activeList.erase(resource);
    } else if (!_activeList.contains(resource)) {
        StreamerResource* following = nullptr;
        for (auto* other = _activeList.last(); other && other->start > resource.start;
             other = _activeList.previous(*other)) {
            following = other;
        }
        _activeList.insertBefore(following, resource);
    }
}

void StreamerCommon::_addMark(uint32_t address) {
    _readerMarks.insert(std::ranges::lower_bound(_readerMarks, address), address);
}

void StreamerCommon::_removeMark(uint32_t address) {
    if (uint32_t* const mark = std::ranges::find(_readerMarks, address); mark != _readerMarks.end()) {
        _readerMarks.erase(mark);
    }
}

void StreamerCommon::_sweep() {
    _loadRequests.clear();
    _unloadProposals.clear();
    for (Chunk& chunk : _chunks) {
        chunk.isWanted = false;
    }

    uint32_t sweptEnd = 0;
    for (StreamerResource const& resource : _activeList) {
        // Each reader begins a new stretch. Where resources overlap, the first one has the chunks.
        uint32_t address = std::max(sweptEnd, resource.start);
        uint32_t distance = idleBeginningDistance;
        uint32_t const* mark = std::ranges::lower_bound(_readerMarks, address);
        for (; mark != _readerMarks.end() && *mark < resource.end; ++mark) {
            _sweepStretch(std::exchange(address, *mark), *mark, std::exchange(distance, 0));
        }
        _sweepStretch(address, resource.end, distance);
        sweptEnd = std::max(sweptEnd, resource.end);
    }
}

void StreamerCommon::_sweepStretch(uint32_t first, uint32_t end, uint32_t firstDistance) {
    auto const requestFor = [&](uint32_t address) {
        return Request{firstDistance + address - first, address};
    };
    // Once a missing chunk is turned away the rest of its gap would be too, so a large bank costs no more
    // than a small one.
    auto const requestGap = [&](uint32_t address, uint32_t gapEnd) {
        while (address < gapEnd && offer(_loadRequests, requestFor(address))) {
            ++address;
        }
    };

    uint32_t gapStart = first;
    for (Chunk* chunk = _findChunk(first); chunk != _chunks.end() && chunk->address < end; ++chunk) {
        requestGap(std::exchange(gapStart, chunk->address + 1), chunk->address);
        chunk->isWanted = !_store.hasFailed(chunk->slot);
        if (_store.isIdle(chunk->slot)) {
            offer(_unloadProposals, requestFor(chunk->address));
        }
    }
    requestGap(gapStart, end);
}

// A slot that is still loading or held stays where it is, and is tried again in the next update.
void StreamerCommon::_reclaimUnwantedSlots() {
    auto const reclaimed = std::ranges::remove_if(_chunks, [&](Chunk const& chunk) {
        return !chunk.isWanted && _store.tryEvict(chunk.slot) && _freeSlots.push_back(chunk.slot);
    });
    _chunks.resize(reclaimed.begin() - _chunks.begin());
}

void StreamerCommon::_scheduleLoads() {
    if (!_loadRequests.empty()) {
        Requests proposals;
        std::ranges::copy(_unloadProposals, std::back_inserter(proposals));
        std::ranges::sort(proposals);

        Requests loads = _chooseLoads();
        uint32_t served = 0;
        while (served < loads.size() && (served < _freeSlots.size() || _evictFor(loads[served], proposals))) {
            ++served;
        }
        loads.resize(served);

        std::ranges::sort(loads, {}, &Request::address);
        for (Request const& load : loads) {
            Slot const slot = _freeSlots.front();
            _freeSlots.pop_front();
            _store.reserve(slot);
            _chunks.insert(_findChunk(load.address), {load.address, slot, true});
            _loader.push(load.address, slot);
        }
    }
    _loader.kick();
}

// Requests that one read can serve form a window. The most urgent windows are opened, as many as the loader
// has room for, and their requests come back nearest first.
StreamerCommon::Requests StreamerCommon::_chooseLoads() {
    Requests requests;
    std::ranges::copy(_loadRequests, std::back_inserter(requests));
    std::ranges::sort(requests, {}, &Request::address);

    Requests windows;
    for (Request const& request : requests) {
        if (windows.empty() || request.address - windows.back().address >= chunksPerRead) {
            windows.push_back(request);
        }
        windows.back().distance = std::min(windows.back().distance, request.distance);
    }
    std::ranges::sort(windows);
    windows.resize(std::min(windows.size(), _loader.freeReadSlots()));

    Requests loads;
    std::ranges::copy_if(requests, std::back_inserter(loads), [&](Request const& request) {
        return std::ranges::any_of(
            windows, [&](Request const& window) { return request.address - window.address < chunksPerRead; });
    });
    std::ranges::sort(loads);
    loads.resize(std::min(loads.size(), _loader.freeTaskSlots()));
    return loads;
}

// Frees the farthest proposed chunk that no reader has taken meanwhile, unless `load` is no nearer than that.
bool StreamerCommon::_evictFor(Request const& load, Requests& proposals) {
    while (!proposals.empty() && proposals.back().distance > load.distance) {
        Chunk* const chunk = _findChunk(proposals.back().address);
        proposals.pop_back();
        if (_store.tryEvict(chunk->slot)) {
            _freeSlots.push_back(chunk->slot);
            _chunks.erase(chunk);
            return true;
        }
    }
    return false;
}

// Where the chunk is or belongs.
StreamerCommon::Chunk* StreamerCommon::_findChunk(uint32_t address) {
    return std::ranges::lower_bound(_chunks, address, {}, &Chunk::address);
}

} // namespace sound2
