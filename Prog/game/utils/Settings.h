#pragma once

#include <string>

/// Reads settings that a deployment may leave out, which is no reason for a warning. UI thread only.
namespace utils {

/// Empty unless the setting holds a text.
std::string textSetting(char const* name);

/// `fallback` unless the setting holds an integer.
int integerSetting(char const* name, int fallback);

} // namespace utils
