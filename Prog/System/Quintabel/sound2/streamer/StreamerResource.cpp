/*
 * Lays a resource out in chunks and counts its holders. Only the first hold and the last release
 * post an event, and the streamer then asks `isHeld` for the count as it is by that time.
 */
#include "sound2/streamer/StreamerResource.h"

#include "datacompile/AutoRegister.h"
#include "sound2/streamer/StreamerCommon.h"

#include <atomic>

DATACOMPILE_REGISTER(sound2::StreamerResource);
DATACOMPILE_REGISTER(cstl::ExclusiveBidirectionalList<sound2::StreamerResource>::Item);

namespace sound2 {

StreamerResource::StreamerResource(uint32_t start, uint32_t byteCount) : useCount(0), unused(0) {
    place(start, byteCount);
}

void StreamerResource::place(uint32_t first, uint32_t byteCount) {
    start = first;
    bytesPerChunk = streamChunkSize;
    fullChunkCount = byteCount / streamChunkSize;
    tailChunkBytes = byteCount % streamChunkSize;
    // A partly filled chunk counts as a whole one: 20000 bytes from chunk 5 make 2 full chunks and
    // a tail of 3616 bytes, so `end` is 8.
    end = first + fullChunkCount + (tailChunkBytes != 0);
    firstChunkIndex = UINT16_MAX;
}

void StreamerResource::addRef() {
    if (std::atomic_ref(useCount)++ == 0) {
        StreamerCommon::instance()->postHoldersChanged(*this);
    }
}

void StreamerResource::release() {
    if (std::atomic_ref(useCount)-- == 1) {
        StreamerCommon::instance()->postHoldersChanged(*this);
    }
}

bool StreamerResource::isHeld() const {
    return std::atomic_ref(const_cast<uint32_t&>(useCount)) != 0;
}

void StreamerResource::preload() {
    addRef();
    StreamerCommon::instance()->applyEvents();
}

void StreamerResource::unpreload() {
    release();
    StreamerCommon::instance()->applyEvents();
}

uint32_t StreamerResource::bytesAt(uint32_t address) const {
    // The cap matters for sizes that come from compiled data: no chunk may claim more than a slot
    // holds.
    return std::min(address - start < fullChunkCount ? bytesPerChunk : tailChunkBytes, streamChunkSize);
}

uint64_t StreamerResource::fileSizeNeeded() const {
    // Widened first, since an `end` above 524288 takes the product past 32 bits.
    return start < end ? uint64_t{end - 1} * streamChunkSize + bytesAt(end - 1) : 0;
}

} // namespace sound2
