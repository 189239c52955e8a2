#pragma once

#include "tests/support/BuildPaths.h"

#include <string_view>

namespace endurance {

/// True under an emulator or ThreadSanitizer, where these tests do a small part of their work.
inline bool isSlowBuild() {
#ifdef __SANITIZE_THREAD__
    return true;
#else
    return !std::string_view(support::emulator).empty();
#endif
}

} // namespace endurance
