#pragma once

#include "platform/base/DateTime.h"

namespace Tizen::System {

struct SystemTime {
    /// Milliseconds on a clock that never goes back. It starts near zero with the process, so it fits a
    /// float.
    static long long GetTicks();
    static Base::DateTime GetCurrentTime();
};

} // namespace Tizen::System
