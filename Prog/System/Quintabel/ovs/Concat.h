#pragma once

#include <cstddef>

/// Builds a line in the caller's buffer. Null pieces are skipped, and so is, whole, a piece that doesn't fit
/// the room that is left. The result is always terminated, and is returned.
namespace ovs {

char* concatStrings(char* buffer, size_t size, char const* first, char const* second = nullptr,
                    char const* third = nullptr, char const* fourth = nullptr, char const* fifth = nullptr,
                    char const* sixth = nullptr, char const* seventh = nullptr);

char* concatStringsInt(char* buffer, size_t size, char const* before, int number, char const* after = nullptr,
                       char const* last = nullptr);
char* concatStringsInt(char* buffer, size_t size, char const* before, int first, char const* between,
                       int second, char const* after = nullptr);

/// Numbers get six decimals.
char* concatStringsFloat(char* buffer, size_t size, char const* before, double number,
                         char const* after = nullptr, char const* last = nullptr);

} // namespace ovs
