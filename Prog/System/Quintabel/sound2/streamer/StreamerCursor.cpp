/*
 * Walks one reader through a resource, holding the resource and keeping a mark at the reader's
 * address in the streamer's queue of events. A chunk that isn't there leaves the address as it is,
 * so the same call can simply be made again later.
 */
#include "sound2/streamer/StreamerCursor.h"

#include "sound2/streamer/StreamerCommon.h"

namespace sound2 {

void StreamerCursor::open(StreamerResource& resource) {
    // The new hold comes first, so that reopening doesn't let the resource go for a moment.
    resource.addRef();
    close();
    _resource = &resource;
    _address = resource.start;
    StreamerCommon::instance()->postReaderMark(_address);
    if (resource.start >= resource.end) {
        close();
    }
}

void StreamerCursor::close() {
    if (_resource) {
        StreamerCommon::instance()->postReaderLeft(_address);
        std::exchange(_resource, nullptr)->release();
    }
}

StreamerChunk StreamerCursor::nextChunk() {
    StreamerCommon& streamer = *StreamerCommon::instance();
    auto const slot = _resource ? streamer.store().acquire(_address, _lastSlot) : std::nullopt;
    if (!slot) {
        return {};
    }
    _lastSlot = *slot;
    // Asked before `close`, which clears `_resource`. The chunk handed out keeps its slot by
    // itself, without the cursor's hold.
    uint32_t const size = _resource->bytesAt(_address);
    if (_address + 1 == _resource->end) {
        close();
    } else {
        // Posts the old address: the streamer moves the mark on from there.
        streamer.postReaderAdvanced(_address++);
    }
    return {streamer.store(), *slot, size};
}

bool StreamerCursor::isStuck() const {
    return _resource && StreamerCommon::instance()->isUnreadable(_address);
}

} // namespace sound2
