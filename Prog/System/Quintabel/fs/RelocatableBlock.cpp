/*
 * Turns a stored pointer into a reader, by looking up the start of its section in the offsets that
 * lead the block.
 */
#include "fs/RelocatableBlock.h"

namespace fs {

cstl::ByteReader RelocatableBlock::follow(uint32_t pointer) const {
    // 0x02000010 gives section 2 and offset 16.
    cstl::ByteReader reader = _readerAt(pointer >> offsetBits, pointer % maxSectionSize);
    if (pointer == 0) {
        reader.fail();
    }
    return reader;
}

cstl::ByteReader RelocatableBlock::_readerAt(uint32_t section, uint32_t offset) const {
    cstl::ByteReader reader = cstl::ByteReader(_bytes).at(section * sizeof(uint32_t));
    // Held in 64 bits, so that adding the offset cannot wrap.
    uint64_t const sectionStart = reader.read<uint32_t>();
    return reader.at(sectionStart + offset);
}

} // namespace fs
