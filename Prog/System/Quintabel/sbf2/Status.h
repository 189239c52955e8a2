#pragma once

#include <cstdint>

namespace sbf2 {

inline constexpr char const* logChannel = "Sbf";

enum SBF_RC : int {
    /// Done, or nothing to do.
    SBF_RC_SUCCESS,
    SBF_RC_IN_PROGRESS,
    /// Files are being read or are changing state, and this call has imported nothing.
    SBF_RC_PENDING,
    /// These two exist for callers; the loader itself gives only `SBF_RC_FAIL`.
    SBF_RC_NO_MEMORY,
    SBF_RC_NO_FILE,
    SBF_RC_FAIL
};

constexpr bool isUnderWay(SBF_RC status) {
    return status == SBF_RC_IN_PROGRESS || status == SBF_RC_PENDING;
}

constexpr bool isFailure(SBF_RC status) {
    return status >= SBF_RC_NO_MEMORY;
}

/// Names an import entry to its loader: the entry's offset in the primary file.
using EntryHandle = uint32_t;

/// The file id that stands for no file.
inline constexpr int noFile = 255;

} // namespace sbf2
