#pragma once

#include <chrono>
#include <thread>

namespace support {

/// Polls until `condition()` holds; false when it still doesn't after a time that only a hang can reach.
template <class Condition>
[[nodiscard]] bool waitUntil(Condition condition, std::chrono::seconds limit = std::chrono::seconds(60)) {
    auto const deadline = std::chrono::steady_clock::now() + limit;
    while (!condition()) {
        if (std::chrono::steady_clock::now() > deadline) {
            return false;
        }
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return true;
}

} // namespace support
