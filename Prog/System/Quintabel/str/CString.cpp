/*
 * Formats, searches, copies and compares C strings. The copies are bounded and end in a terminator
 * wherever there is room for one.
 */
#include "str/CString.h"

#include <algorithm>
#include <cstdio>
#include <cstring>

namespace str {

int snprintf(char* buffer, size_t size, char const* format, ...) {
    va_list arguments;
    va_start(arguments, format);
    int const length = str::vsnprintf(buffer, size, format, arguments);
    va_end(arguments);
    return length;
}

int vsnprintf(char* buffer, size_t size, char const* format, va_list arguments) {
    int const length = std::vsnprintf(buffer, size, format, arguments);
    // The standard function returns the full length even when the text was cut. Here a cut is -1,
    // like an error: a buffer of 8 takes 7 characters, and 8 fail.
    return length >= 0 && static_cast<size_t>(length) < size ? length : -1;
}

char const* findChar(char const* text, char character) {
    // `strchr` would find the terminator when asked for 0.
    return character ? std::strchr(text, character) : nullptr;
}

void copyN(char* destination, size_t size, char const* source, size_t maximum) {
    if (size == 0) {
        return;
    }
    size_t const length = strnlen(source, std::min(size - 1, maximum));
    // The two ranges may overlap.
    std::memmove(destination, source, length);
    destination[length] = '\0';
}

char* copyTo(char* destination, char const* end, char const* source) {
    if (destination >= end) {
        return destination;
    }
    while (destination + 1 < end && *source) {
        *destination++ = *source++;
    }
    *destination = '\0';
    // Points at the terminator, so that the next call can append there.
    return destination;
}

int compareI(char const* left, char const* right) {
    while (*left && toLower(*left) == toLower(*right)) {
        ++left;
        ++right;
    }
    // Unsigned, so that characters above 127 sort after ASCII.
    return static_cast<unsigned char>(toLower(*left)) - static_cast<unsigned char>(toLower(*right));
}

bool equalsI(std::string_view left, std::string_view right) {
    return std::ranges::equal(left, right, {}, toLower, toLower);
}

} // namespace str
