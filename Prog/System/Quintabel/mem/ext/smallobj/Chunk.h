#pragma once

#include "mem/Poison.h"

namespace mem::ext::smallobj {

/// Up to 255 equal blocks. The first byte of each free block holds the index of the next free one.
/// Its FixedAllocator knows the sizes and owns the memory.
struct Chunk {
    void init(std::byte* memory, size_t blockSize, uint8_t blockCount) {
        *this = {.data = memory, .firstAvailable = 0, .available = blockCount};
        for (uint8_t index = 0; index < blockCount; ++index) {
            Unchecked<uint8_t>::at(data + index * blockSize) = index + 1;
        }
        poison(data, blockCount * blockSize);
    }

    /// The chunk has a block available.
    void* take(size_t blockSize) {
        void* const block = data + firstAvailable * blockSize;
        firstAvailable = Unchecked<uint8_t>::at(block);
        --available;
        unpoison(block, blockSize);
        return block;
    }

    void giveBack(void* block, uint8_t index, size_t blockSize) {
        poison(block, blockSize);
        Unchecked<uint8_t>::at(block) = firstAvailable;
        firstAvailable = index;
        ++available;
    }

    /// Huge for an address before the chunk.
    size_t offsetOf(void const* address) const {
        return reinterpret_cast<uintptr_t>(address) - reinterpret_cast<uintptr_t>(data);
    }

    std::byte* data;
    uint8_t firstAvailable;
    uint8_t available;
};

} // namespace mem::ext::smallobj
