#pragma once

#include "sound2/streamer/ChunkStore.h"

namespace sound2 {

/// A chunk in the arena, which can't be evicted while this lives; or nothing.
class StreamerChunk {
public:
    StreamerChunk() = default;
    StreamerChunk(ChunkStore& store, ChunkStore::Slot slot, uint32_t size)
        : _store(&store), _slot(slot), _size(size) {}
    StreamerChunk(StreamerChunk const&) = delete;
    StreamerChunk& operator=(StreamerChunk const&) = delete;

    ~StreamerChunk() {
        if (_store) {
            _store->release(_slot);
        }
    }

    explicit operator bool() const { return _store != nullptr; }
    std::span<std::byte const> bytes() const { return _store->data(_slot).first(_size); }

private:
    ChunkStore* _store = nullptr;
    ChunkStore::Slot _slot = 0;
    uint32_t _size = 0;
};

/// Reads a resource from its beginning to its end, and makes the streamer read ahead of it. It belongs to one
/// thread, which need not be the updating one.
class StreamerCursor {
public:
    StreamerCursor() = default;
    StreamerCursor(StreamerCursor const&) = delete;
    StreamerCursor& operator=(StreamerCursor const&) = delete;
    ~StreamerCursor() { close(); }

    /// Goes to the resource's first chunk. On one without chunks the cursor ends up closed.
    void open(StreamerResource& resource);
    void close();
    bool isOpen() const { return _resource != nullptr; }

    /// Never waits: a chunk that isn't in memory yet gives nothing. The cursor closes as it hands out the
    /// last one.
    StreamerChunk nextChunk();
    /// Whether the next chunk can't be read, and so isn't worth waiting for. Updating thread only.
    bool isStuck() const;

private:
    StreamerResource* _resource = nullptr;
    uint32_t _address = 0;
    /// Neighbouring chunks tend to lie in neighbouring slots.
    ChunkStore::Slot _lastSlot = 0;
};

} // namespace sound2
