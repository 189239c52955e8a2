#pragma once

#include "cstl/ExclusiveBidirectionalList.h"
#include "datacompile/Input.h"

namespace sound2 {

/// The chunks file is a plain row of chunks of this size; a chunk's address is its number in the row.
inline constexpr uint32_t streamChunkSize = 8192;

/// One read of that file brings at most this much: six neighbouring chunks.
inline constexpr uint32_t streamReadBlockSize = 6 * streamChunkSize;

/// A run of chunks in the chunks file. The streamer keeps it in memory, as far as there is room, while it has
/// holders. Any thread may take and release holds.
struct StreamerResource : cstl::ExclusiveBidirectionalList<StreamerResource>::Item {
    StreamerResource(uint32_t start, uint32_t byteCount);
    explicit StreamerResource(datacompile::Input& in) : useCount(0) { in.record(this); }

    /// Lays the resource out over `byteCount` bytes from the chunk `first` on.
    void place(uint32_t first, uint32_t byteCount);

    void addRef();
    void release();
    bool isHeld() const;

    /// A hold for the life of a bank, so that the sound's beginning is there when it is played. Updating
    /// thread only: it takes effect at once, because a large bank would overflow the streamer's queue.
    void preload();
    void unpreload();

    /// How many bytes of one of its chunks are sound.
    uint32_t bytesAt(uint32_t address) const;

    /// The size that the chunks file must have to hold it.
    uint64_t fileSizeNeeded() const;

    uint32_t start;
    uint32_t end;
    uint32_t bytesPerChunk;
    uint32_t tailChunkBytes;
    uint32_t fullChunkCount;
    uint32_t useCount;
    uint16_t firstChunkIndex; ///< stored, but not used: readers find chunks by address
    uint16_t unused;
};

IMAGE_LAYOUT(StreamerResource, 36, (start, 8), (fullChunkCount, 24), (firstChunkIndex, 32));

} // namespace sound2
