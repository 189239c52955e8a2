#pragma once

#include "cstl/Unaligned.h"
#include "datacompile/Loader.h"
#include "mem/Align.h"
#include "tests/support/data/AlignedImage.h"

#include <optional>
#include <vector>

namespace support {

/// The bytes of a data image, which a test writes word by word.
struct HandBytes {
    explicit HandBytes(size_t size) : bytes(size) {}

    /// Stores the values one after the other.
    void put(uint32_t offset, auto const&... values) {
        ((cstl::storeUnaligned(&bytes[offset], values), offset += sizeof(values)), ...);
    }

    /// Stores a pointer.
    void link(uint32_t slot, uint32_t target) { put(slot, (target - slot) & 0x7FFFFFFF); }

    std::vector<std::byte> bytes;
};

/// A small data image that a test spells out from type ids, sizes and offsets, without the builder.
class HandImage : public HandBytes {
public:
    /// The size of a pointer's slot.
    static constexpr uint32_t word = sizeof(void*);

    struct Block {
        /// 0 for plain data.
        uint32_t typeId;
        uint32_t size;
    };

    /// Zeroed blocks, the most strictly aligned first.
    explicit HandImage(std::vector<Block> const& blocks) : HandBytes(1024) {
        auto const count = static_cast<uint32_t>(blocks.size());
        put(0, count << 8 | alignmentLog2);
        uint32_t tableEnd = sizeof(uint32_t);
        auto size = static_cast<uint32_t>(mem::alignUp(tableEnd + count * sizeof(Block), alignment));
        for (Block const& block : blocks) {
            put(tableEnd, block);
            tableEnd += sizeof(Block);
            _starts.push_back(size);
            size += block.size;
        }
        bytes.resize(size);
    }

    /// The offset of a block.
    uint32_t operator[](size_t block) const { return _starts[block]; }

    /// The object at `offset`, which lives as long as this does; null when the image is refused or has no `T`
    /// there.
    template <class T>
    T* load(uint32_t offset) {
        _memory.emplace(bytes);
        auto* const object = reinterpret_cast<T*>(_memory->data() + offset);
        datacompile::Loader const loader(_memory->data(), _memory->size());
        _isLoaded = loader.isLoaded();
        return _isLoaded && loader.directory().holds(object) ? object : nullptr;
    }

    ~HandImage() {
        if (_isLoaded) {
            datacompile::Unloader(_memory->data(), _memory->size());
        }
    }

private:
    static constexpr uint32_t alignmentLog2 = 4;
    static constexpr uint32_t alignment = 1 << alignmentLog2;

    std::optional<AlignedImage> _memory;
    std::vector<uint32_t> _starts;
    bool _isLoaded = false;
};

} // namespace support
