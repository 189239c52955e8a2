#include "sound2/streamer/StreamerCommon.h"

#include <algorithm>

namespace sound2 {
namespace {

constexpr uint32_t chunksPerRead = StreamerCommon_LoadTasksQueue::chunksPerRead;

/// The distance of a resource's first chunk when nobody is reading it. It is not 0 so that, in a bank with
/// more sounds than there are slots, the beginnings of silent sounds give way to the sounds that are playing.
constexpr uint32_t idleBeginningDistance = chunksPerRead;

/// A chunk that can't be read is tried again every 4th update, then every 16th, and so on up to this power.
constexpr int maxFailureCount = 6;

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

StreamerCommon::StreamerCommon(char const* chunksPath)
    : _loader(chunksPath, _store),
      _failureCounts(_loader.fileSize() / streamChunkSize + (_loader.fileSize() % streamChunkSize != 0)) {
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
    ++_updateCount;
    applyEvents();
    _sweep();
    _reclaimUnwantedSlots();
    _scheduleLoads();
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

template <class Action>
void StreamerCommon::_forEachStretch(Action const& action) const {
    auto const fileEnd = static_cast<uint32_t>(_failureCounts.size());
    uint32_t sweptEnd = 0;
    for (StreamerResource const& resource : _activeList) {
        // Each reader begins a new stretch. Where resources overlap, the first one has the chunks.
        uint32_t address = std::max(sweptEnd, resource.start);
        uint32_t const end = std::min(resource.end, fileEnd);
        uint32_t distance = idleBeginningDistance;
        uint32_t const* mark = std::ranges::lower_bound(_readerMarks, address);
        for (; mark != _readerMarks.end() && *mark < end; ++mark) {
            action(Stretch{std::exchange(address, *mark), *mark, std::exchange(distance, 0)});
        }
        action(Stretch{address, end, distance});
        sweptEnd = std::max(sweptEnd, end);
    }
}

void StreamerCommon::_sweep() {
    _loadRequests.clear();
    _unloadProposals.clear();
    for (Chunk& chunk : _chunks) {
        chunk.isWanted = false;
    }
    _forEachStretch([this](Stretch const& stretch) { _sweepStretch(stretch); });
}

void StreamerCommon::_sweepStretch(Stretch const& stretch) {
    // Once a missing chunk is turned away the rest of its gap would be too, so a large bank costs no more
    // than a small one.
    auto const requestGap = [&](uint32_t address, uint32_t gapEnd) {
        while (address < gapEnd && (!_isDue(address) || offer(_loadRequests, stretch.requestFor(address)))) {
            ++address;
        }
    };

    uint32_t gapStart = stretch.first;
    for (Chunk* chunk = _findChunk(gapStart); chunk != _chunks.end() && chunk->address < stretch.end;
         ++chunk) {
        requestGap(std::exchange(gapStart, chunk->address + 1), chunk->address);
        uint8_t& failureCount = _failureCounts[chunk->address];
        chunk->isWanted = !_store.hasFailed(chunk->slot);
        if (!chunk->isWanted) {
            failureCount = std::min(failureCount + 1, maxFailureCount);
        } else if (_store.isIdle(chunk->slot)) {
            failureCount = 0;
            offer(_unloadProposals, stretch.requestFor(chunk->address));
        }
    }
    requestGap(gapStart, stretch.end);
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
            _loader.push(load.address, slot, _failureCounts[load.address] > 0);
        }
    }
    _loader.kick();
}

// Requests that one read can serve form a window, which begins with the first of them. Gives the most urgent
// ones that the loader has room for, by address.
StreamerCommon::Requests StreamerCommon::_chooseWindows() const {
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
    std::ranges::sort(windows, {}, &Request::address);
    return windows;
}

// Every missing chunk in the chosen windows, nearest first: what wasn't urgent by itself comes along.
StreamerCommon::Requests StreamerCommon::_chooseLoads() {
    Requests const windows = _chooseWindows();
    Requests loads;
    _forEachStretch([&](Stretch const& stretch) {
        auto const endOf = [](Request const& window) { return window.address + chunksPerRead; };
        Request const* window = std::ranges::upper_bound(windows, stretch.first, {}, endOf);
        for (; window != windows.end() && window->address < stretch.end; ++window) {
            uint32_t const end = std::min(stretch.end, endOf(*window));
            for (uint32_t address = std::max(stretch.first, window->address); address < end; ++address) {
                Chunk const* const chunk = _findChunk(address);
                if (_isDue(address) && (chunk == _chunks.end() || chunk->address != address)) {
                    loads.push_back(stretch.requestFor(address));
                }
            }
        }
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

bool StreamerCommon::_isDue(uint32_t address) const {
    return _updateCount % (1u << 2 * _failureCounts[address]) == 0;
}

} // namespace sound2
