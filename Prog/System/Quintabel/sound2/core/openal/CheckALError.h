#pragma once

#include <source_location>

namespace sound2 {

/// Whether the OpenAL calls since the last check have worked. A failure is logged with the caller's place.
bool checkALError(std::source_location place = std::source_location::current());

} // namespace sound2
