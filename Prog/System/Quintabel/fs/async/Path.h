#pragma once

#include <cstddef>
#include <string_view>

namespace fs::async {

/// Bytes that hold a path, the terminator included.
inline constexpr size_t pathCapacity = 260;

using PathBuffer = char[pathCapacity];

/// Writes `head` followed by `tail`. False, with `out` empty, when they don't fit.
bool joinPath(PathBuffer& out, std::string_view head, std::string_view tail = {});

/// Drops one leading '/' or '\'. Drivers get their paths with or without it, depending on the mount point.
char const* skipLeadingSeparator(char const* path);

/// Whether the ".." components of `path` lead above the folder that it is relative to.
bool climbsAboveRoot(std::string_view path);

} // namespace fs::async
