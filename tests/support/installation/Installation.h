#pragma once

#include "platform/host/Session.h"
#include "tests/support/temp_folder/TempFolder.h"

#include <gmock/gmock.h>

namespace support {

/// For tests that call the platform in their own process: headless, with an empty root folder.
struct Installation : testing::Test {
    Installation() {
        setenv("OSP_APP_ROOT", root.path().c_str(), true);
        setenv("OSP_HEADLESS", "1", true);
    }

    static bool runUntil(std::function<bool()> const& condition) {
        return platform::Session::instance().runUntil(condition, std::chrono::minutes(1));
    }

    /// For showing that something does not happen.
    static void runFor(int milliseconds) {
        platform::Session::instance().runUntil([] { return false; }, std::chrono::milliseconds(milliseconds));
    }

    TempFolder root;
};

} // namespace support
