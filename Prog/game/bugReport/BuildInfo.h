#pragma once

#include <string>

/// What the platform adds to a report. This one knows nothing but a fixed name.
namespace bugReport {

inline constexpr char const* platformName = "PCEmulator";

inline std::string getBuildVersion() {
    return platformName;
}

inline std::string getLog() {
    return platformName;
}

inline std::string getPatchVersion() {
    return platformName;
}

} // namespace bugReport
