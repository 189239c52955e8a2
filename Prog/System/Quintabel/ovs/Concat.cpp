/*
 * Joins text pieces in a buffer that the caller owns. The number variants first turn their numbers
 * into text on the stack and then hand everything to concatStrings, which alone writes to the
 * buffer.
 */
#include "ovs/Concat.h"

#include <cfloat>
#include <cstdio>
#include <cstring>
#include <initializer_list>

namespace ovs {
namespace {

struct NumberText {
    explicit NumberText(int number) { std::snprintf(text, sizeof text, "%d", number); }
    explicit NumberText(double number) { std::snprintf(text, sizeof text, "%.6f", number); }

    // Room for the longest double: a sign, 309 digits, the point, six decimals and the terminator
    // make 318, which is 308 + 10.
    char text[DBL_MAX_10_EXP + sizeof "-0.000000"];
};

} // namespace

char* concatStrings(char* buffer, size_t size, char const* first, char const* second, char const* third,
                    char const* fourth, char const* fifth, char const* sixth, char const* seventh) {
    if (size == 0) {
        return buffer;
    }
    size_t used = 0;
    for (char const* piece : {first, second, third, fourth, fifth, sixth, seventh}) {
        size_t const length = piece ? std::strlen(piece) : 0;
        // The strict comparison keeps a byte for the terminator. With 3 bytes left, a piece of 2
        // is copied and one of 3 is skipped, but a shorter piece after it may still go in.
        if (length > 0 && length < size - used) {
            std::memmove(buffer + used, piece, length);
            used += length;
        }
    }
    buffer[used] = '\0';
    return buffer;
}

char* concatStringsInt(char* buffer, size_t size, char const* before, int number, char const* after,
                       char const* last) {
    // The temporary NumberText lives until the end of this full expression, so its text outlasts
    // the call.
    return concatStrings(buffer, size, before, NumberText(number).text, after, last);
}

char* concatStringsInt(char* buffer, size_t size, char const* before, int first, char const* between,
                       int second, char const* after) {
    return concatStrings(buffer, size, before, NumberText(first).text, between, NumberText(second).text,
                         after);
}

char* concatStringsFloat(char* buffer, size_t size, char const* before, double number, char const* after,
                         char const* last) {
    return concatStrings(buffer, size, before, NumberText(number).text, after, last);
}

} // namespace ovs
