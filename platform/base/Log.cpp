/*
 * Formats a message into a fixed buffer, cutting it after 2047 characters, and adds a newline only
 * if it lacks one.
 */
#include "platform/base/Log.h"

#include <cstdarg>
#include <cstdio>
#include <string_view>

namespace platform {

void log(char const* tag, char const* format, ...) {
    char text[2048];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    std::fprintf(stderr, "%s: %s%s", tag, text, std::string_view(text).ends_with('\n') ? "" : "\n");
}

} // namespace platform
