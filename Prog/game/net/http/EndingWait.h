#pragma once

#include "shell/Main.h"

namespace net::http {

/// Repeats `waitFor(milliseconds)` until it is true. Once the application is ending that gets two more
/// seconds, and then the result is false.
template <class WaitFor>
bool waitUnlessEnding(WaitFor waitFor) {
    constexpr uint32_t stepMs = 50;
    constexpr uint32_t lastStepCount = 2000 / stepMs;
    for (uint32_t lastSteps = 0; lastSteps < lastStepCount;) {
        if (waitFor(stepMs)) {
            return true;
        }
        lastSteps += crt::ext::main::isTerminationRequested() ? 1 : 0;
    }
    return false;
}

} // namespace net::http
