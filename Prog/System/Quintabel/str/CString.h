#pragma once

#include <cstdarg>
#include <cstddef>
#include <string_view>
#include <type_traits>

/// Helpers for terminated strings. Case is folded for ASCII only, whatever the locale.
namespace str {

/// Like the C library's, but answers -1 when the text was cut; the buffer is terminated either way.
[[gnu::format(printf, 3, 4)]] int snprintf(char* buffer, size_t size, char const* format, ...);
[[gnu::format(printf, 3, 0)]] int vsnprintf(char* buffer, size_t size, char const* format, va_list arguments);

/// The first occurrence, or null; the terminator is never found.
char const* findChar(char const* text, char character);

/// Copies at most `maximum` characters, and no more than fit `size` with the terminator.
void copyN(char* destination, size_t size, char const* source, size_t maximum);

/// Copies as much as fits before `end`, terminator included, and returns the terminator's place.
char* copyTo(char* destination, char const* end, char const* source);

/// Copies as much as fits the array.
template <size_t Size>
void copy(char (&destination)[Size], char const* source) {
    copyTo(destination, destination + Size, source);
}

constexpr char toLower(char character) {
    return character >= 'A' && character <= 'Z' ? static_cast<char>(character - 'A' + 'a') : character;
}

/// Ignores case; the difference of the first folded characters that differ, or 0.
int compareI(char const* left, char const* right);
bool equalsI(std::string_view left, std::string_view right);

/// Compares by unsigned code units: -1, 0 or 1.
template <class Char>
constexpr int compare(Char const* left, Char const* right) {
    using Unit = std::make_unsigned_t<Char>;
    while (*left && *left == *right) {
        ++left;
        ++right;
    }
    return (Unit(*left) > Unit(*right)) - (Unit(*left) < Unit(*right));
}

} // namespace str
