#pragma once

#include <cstdint>

namespace mem {

/// One size class of a MultiFixedSizePool.
struct SizeClassConfig {
    /// Asks for the largest power of two that divides the block size.
    static constexpr int32_t derivedAlignment = -1;

    uint32_t bufferBytes = 0;
    uint32_t blockSize = 0;
    int32_t alignment = derivedAlignment;
};

} // namespace mem
