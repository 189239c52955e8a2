#pragma once

#include "platform/host/InputEvent.h"

#include <chrono>
#include <vector>

namespace platform {

struct TimedEvent {
    std::chrono::milliseconds time;
    InputEvent event;
};

/// Reads the file that OSP_EVENTS names (docs/platform.md), in the order of time. Logs the first bad line
/// with its number, and then answers nothing.
std::optional<std::vector<TimedEvent>> readEventFile(std::string const& path);

} // namespace platform
