#pragma once

namespace platform {

/// Writes "`tag`: text" as one line to standard error. Any thread.
[[gnu::format(printf, 2, 3)]] void log(char const* tag, char const* format, ...);

/// The tag of the platform's own messages.
inline constexpr char const* logTag = "platform";

} // namespace platform

/// The debug log of the apps: a printf-style message behind the signature of the function that wrote it.
#define AppLog(...) ::platform::log(__PRETTY_FUNCTION__, __VA_ARGS__)
#define AppLogException(format, ...) AppLog("[exception] " format __VA_OPT__(, ) __VA_ARGS__)
