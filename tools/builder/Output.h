#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace builder {

using Bytes = std::vector<std::byte>;

/// Ends the program. Whatever goes wrong while building is a mistake in the description, or in the build
/// itself.
[[noreturn]] void fail(std::string_view message);

/// Creates or replaces a file, and the folders on the way to it.
void writeFile(std::string const& path, std::span<std::byte const> bytes);

} // namespace builder
