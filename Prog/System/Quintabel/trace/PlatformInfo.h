#pragma once

// What the profiler's stream, announcement and file names, and the start-up banner, say about this device.
// The desktop tool expects exactly these texts from this platform.
namespace tq::transport {

constexpr char const* getPlatformName() {
    return "tizen";
}

constexpr char const* getDeviceName() {
    return "dummy device";
}

constexpr char const* getUserName() {
    return "dummy user";
}

constexpr char const* getModuleName() {
    return "dummy module";
}

constexpr char const* getModuleUid() {
    return "dummy uid";
}

constexpr unsigned getCpuCount() {
    return 1;
}

} // namespace tq::transport
