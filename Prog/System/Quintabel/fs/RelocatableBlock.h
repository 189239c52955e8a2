#pragma once

#include "cstl/ByteReader.h"

namespace fs {

/// A view of stored records that point at each other: an archive's table, a file server's listing, or the
/// directory of a data file. The bytes start with the offsets of their sections, and a pointer holds a
/// section's index above an offset into that section.
///
/// The readers that it gives reach to the end of the block, and have failed when the place lies outside it.
class RelocatableBlock {
public:
    static constexpr unsigned offsetBits = 24;
    static constexpr uint32_t maxSectionSize = 1u << offsetBits;

    explicit RelocatableBlock(cstl::Bytes bytes) : _bytes(bytes) {}

    /// The first record of the first section, which no pointer can designate.
    cstl::ByteReader root() const { return _readerAt(0, 0); }

    /// Fails for the null pointer too.
    cstl::ByteReader follow(uint32_t pointer) const;

private:
    cstl::ByteReader _readerAt(uint32_t section, uint32_t offset) const;

    cstl::Bytes _bytes;
};

} // namespace fs
