#pragma once

#include "datacompile/Loader.h"

#include <cstring>
#include <vector>

namespace support {

/// A small data image that a test spells out from type ids, sizes and offsets, without the builder.
class HandImage {
public:
    /// The size of a pointer's slot.
    static constexpr uint32_t word = sizeof(void*);

    struct Block {
        /// 0 for plain data.
        uint32_t typeId;
        uint32_t size;
    };

    /// Zeroed blocks, the most strictly aligned first.
    explicit HandImage(std::vector<Block> const& blocks) {
        auto const count = static_cast<uint32_t>(blocks.size());
        put(0, count << 8 | alignmentLog2);
        uint32_t tableEnd = sizeof(uint32_t);
        _size = (tableEnd + count * sizeof(Block) + alignment - 1) / alignment * alignment;
        for (Block const& block : blocks) {
            put(tableEnd, block);
            tableEnd += sizeof(Block);
            _starts.push_back(_size);
            _size += block.size;
        }
    }

    /// The offset of a block.
    uint32_t operator[](size_t block) const { return _starts[block]; }

    void put(uint32_t offset, auto const& value) { std::memcpy(&_bytes[offset], &value, sizeof(value)); }
    void link(uint32_t slot, uint32_t target) { put(slot, (target - slot) & 0x7FFFFFFF); }

    /// The object at `offset`, which lives as long as this does; null when the image is refused or has no `T`
    /// there.
    template <class T>
    T* load(uint32_t offset) {
        auto* const object = reinterpret_cast<T*>(&_bytes[offset]);
        datacompile::Loader const loader(_bytes, _size);
        _isLoaded = loader.isLoaded();
        return _isLoaded && loader.directory().holds(object) ? object : nullptr;
    }

    ~HandImage() {
        if (_isLoaded) {
            datacompile::Unloader(_bytes, _size);
        }
    }

private:
    static constexpr uint32_t alignmentLog2 = 4;
    static constexpr uint32_t alignment = 1 << alignmentLog2;

    alignas(alignment) std::byte _bytes[1024] = {};
    uint32_t _size;
    std::vector<uint32_t> _starts;
    bool _isLoaded = false;
};

} // namespace support
