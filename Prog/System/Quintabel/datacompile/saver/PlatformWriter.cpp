/*
 * Writes runs of zeros in pieces of up to 256 bytes, and numbers with their bytes reversed.
 */
#include "datacompile/saver/PlatformWriter.h"

#include <algorithm>

namespace datacompile {

void detail::IPlatformWriter::writeZeros(size_t count) {
    static constexpr std::byte zeros[256] = {};
    while (count > 0) {
        size_t const piece = std::min(count, sizeof(zeros));
        writeBytes(zeros, piece);
        count -= piece;
    }
}

void SwappingPlatformWriter::writeValue(void const* value, size_t size) {
    std::byte swapped[sizeof(uint64_t)];
    auto const* const bytes = static_cast<std::byte const*>(value);
    size = std::min(size, sizeof(swapped));
    // The bytes 04 03 02 01 go out as 01 02 03 04; the source value stays unchanged.
    std::reverse_copy(bytes, bytes + size, swapped);
    writeBytes(swapped, size);
}

} // namespace datacompile
