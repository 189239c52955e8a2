#pragma once

namespace mem {

/// What a block is for. A block is freed with the type that it was allocated with.
enum AllocationType : unsigned {
    AT_SCALAR = 1,                ///< one object
    AT_ARRAY = 2,                 ///< an array of objects
    AT_MALLOC = 3,                ///< ovsMalloc and its relatives
    AT_MALLOC_ALIGN = 4,          ///< ovsMallocAlign
    AT_LL_MEMORY = 5,             ///< plain bytes
    AT_BUFFER_POOLS = 6,          ///< the storage of a buffer pool
    AT_FIXED_POOLS = 7,           ///< the storage of a fixed-size pool
    AT_PRIVATIZE_POOLS = 8,       ///< the wrappers made by privatizePool
    AT_MALLOC_LL_REPLACEMENT = 9, ///< reserved for a replaced C heap
    AT_TRACKING_POOLS = 10,       ///< the storage of a tracking pool
};

/// The bits of a request's type word that hold its AllocationType.
inline constexpr unsigned allocationTypeMask = 0x7F;

/// Set in the type word by a MonitorPool, so that monitors further down the chain stay quiet.
inline constexpr unsigned alreadyReportedMark = 0x80;

} // namespace mem
