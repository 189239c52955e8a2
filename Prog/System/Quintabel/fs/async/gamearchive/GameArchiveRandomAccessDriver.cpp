/*
 * Serves reads of any range by unpacking whole pieces into one cache buffer and copying out the
 * part that overlaps the request. A new request first takes what the cache already holds, which
 * may lie in its middle; the missing pieces are then read in file order, and the early stretch is
 * skipped when its turn comes. The cache keeps the last piece after the request ends, for the next
 * one to use.
 */
#include "fs/async/gamearchive/GameArchiveRandomAccessDriver.h"

#include <utility>

namespace fs::async::gamearchive {

GameArchiveRandomAccessDriver::GameArchiveRandomAccessDriver(uint32_t slotCount, char const* archivePath,
                                                             uint32_t nameMode)
    : GameArchiveBaseDriver(slotCount, archivePath, nameMode) {
    if (!isReady()) {
        return;
    }
    // A largest piece of 2 GiB or more is not even tried: the cache stays null and the archive is
    // refused.
    if (std::in_range<int32_t>(largestPieceLength())) {
        _cache.reset(new (std::nothrow) uint8_t[largestPieceLength()]);
    }
    if (!_cache) {
        refuseArchive("no memory for the largest piece of archive: ");
    }
}

void GameArchiveRandomAccessDriver::onRequestTaken(Request& request) {
    _deliveredEarly = _deliverFromCache(request);
    _continueAt(request, request.getOffset());
}

void GameArchiveRandomAccessDriver::onInnerDataArrived(Request& request) {
    // Decoding overwrites the cache, so the owner is cleared first; if decoding fails, no later
    // request is given the half-written bytes.
    _cacheOwner.reset();
    if (decodePiece(request, _cache.get())) {
        _cacheOwner = recordOf(request);
        _cached = {currentPiece().fileOffset, currentPiece().fileEnd};
        _continueAt(request, _deliverFromCache(request).end);
    }
}

GameArchiveRandomAccessDriver::Range
GameArchiveRandomAccessDriver::_deliverFromCache(Request const& request) const {
    uint32_t const start = std::max(_cached.start, request.getOffset());
    // With bytes 100 to 200 cached, a request for 100 bytes at 150 gets 150 to 200, copied to the
    // front of its destination.
    uint32_t const end = std::min(_cached.end, request.getOffset() + request.getSize());
    if (_cacheOwner != recordOf(request) || start >= end) {
        return {};
    }
    std::memcpy(request.getDestination() + (start - request.getOffset()), &_cache[start - _cached.start],
                end - start);
    return {start, end};
}

void GameArchiveRandomAccessDriver::_continueAt(Request& request, uint32_t offset) {
    // If a request for 0 to 300 got 100 to 200 early, the offset jumps from 100 to 200 once the
    // first 100 bytes are there. When nothing came early, both ends are 0 and the jump changes
    // nothing.
    if (offset == _deliveredEarly.start) {
        offset = _deliveredEarly.end;
    }
    uint32_t const done = offset - request.getOffset();
    if (done > request.getBytesDone()) {
        request.progress(done);
    }
    if (done == request.getSize()) {
        completeCurrent();
    } else {
        readPiece(request, offset);
    }
}

void createGameArchiveRandomAccessDriver(DriverPtr& out, uint32_t slotCount, char const* archivePath,
                                         uint32_t nameMode) {
    out = cstl::makeRef<GameArchiveRandomAccessDriver>(slotCount, archivePath, nameMode);
}

} // namespace fs::async::gamearchive
