/*
 * Keeps one process-wide copy of the command line and answers questions about it. At start-up
 * `readCommandLine` turns the kernel's zero-separated arguments into one line of text, and
 * `setCommandLine` splits that line again, so both ways in obey the same quoting rules. The
 * getters go through `ensureStarted`, so the first question may itself trigger the reading. Texts
 * they hand out from `commandLine` end with the next `setCommandLine` or `freeCommandLine`.
 */
#include "crt/CommandLine.h"

#include "crt/Output.h"
#include "crt/Process.h"
#include "str/CString.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <span>

namespace crt {
namespace {

/// Lives in C library memory, because the pools are configured from it.
struct CommandLine {
    char* whole = nullptr;
    // The unquoted arguments back to back, each with its terminator; the entries of `arguments`
    // point in here.
    char* argumentTexts = nullptr;
    char** arguments = nullptr;
    unsigned count = 0;
};

constinit CommandLine commandLine;

std::span<char* const> arguments() {
    detail::ugly::ensureStarted();
    return {commandLine.arguments, commandLine.count};
}

bool isBlank(char character) {
    return character == ' ' || character == '\t';
}

/// Copies the argument at `source` to `target` without its quotes, and advances both.
void copyArgument(char const*& source, char*& target) {
    bool quoted = false;
    for (; *source && (quoted || !isBlank(*source)); ++source) {
        // A quote only toggles the mode, wherever it stands: `a"b c"d` gives `ab cd`. One that is
        // never closed takes in the rest of the line.
        if (*source == '"') {
            quoted = !quoted;
        } else {
            *target++ = *source;
        }
    }
    *target++ = '\0';
}

void splitArguments(CommandLine& line) {
    char const* source = line.whole;
    char* target = line.argumentTexts;
    while (*source) {
        if (isBlank(*source)) {
            ++source;
        } else {
            line.arguments[line.count++] = target;
            copyArgument(source, target);
        }
    }
}

/// Joins the kernel's zero-separated arguments, quoting those that would otherwise fall apart or vanish. They
/// lose quotes of their own, which the line has no way to express.
void joinArguments(FILE* source, FILE* target) {
    char* argument = nullptr;
    size_t capacity = 0;
    // `getdelim` counts the terminator, so an empty argument yields 1 and is kept; only the end of
    // the file or an error ends the loop.
    for (char const* separator = ""; getdelim(&argument, &capacity, '\0', source) > 0; separator = " ") {
        bool const needsQuotes = *argument == '\0' || std::strpbrk(argument, " \t\r\n\v\f\"");
        // Comes after the test above, so an argument that held a quote is still wrapped: `a"b` is
        // written as `"ab"`.
        char* const end = std::remove(argument, argument + std::strlen(argument), '"');
        *end = '\0';
        std::fprintf(target, needsQuotes ? "%s\"%s\"" : "%s%s", separator, argument);
    }
    std::free(argument);
}

} // namespace

char const* getCommandLine() {
    detail::ugly::ensureStarted();
    return commandLine.whole ? commandLine.whole : "";
}

unsigned getCommandLineArgCount() {
    return static_cast<unsigned>(arguments().size());
}

char const* getCommandLineArg(unsigned index) {
    return index < arguments().size() ? arguments()[index] : nullptr;
}

bool hasCommandLineFlag(char const* name) {
    return std::ranges::any_of(arguments(),
                               [name](char const* text) { return str::compareI(text, name) == 0; });
}

char const* getCommandLineValue(char const* name) {
    for (unsigned index = 0; index < getCommandLineArgCount(); ++index) {
        if (str::compareI(getCommandLineArg(index), name) == 0) {
            // For a flag in last place this index equals the count, and the result is null.
            return getCommandLineArg(index + 1);
        }
    }
    return nullptr;
}

char const* getCommandLineSuffix(char const* prefix) {
    size_t const length = std::strlen(prefix);
    char const* suffix = nullptr;
    for (char const* argument : arguments()) {
        if (std::strncmp(argument, prefix, length) == 0) {
            suffix = argument + length;
        }
    }
    return suffix;
}

namespace detail {

void readCommandLine(char const* file) {
    FILE* source = std::fopen(file, "rb");
    if (!source) {
        output("    **** failed to read command line from: %s\n", file);
        return;
    }
    char* line = nullptr;
    size_t length = 0;
    if (FILE* target = open_memstream(&line, &length)) {
        joinArguments(source, target);
        // Closing flushes the stream and settles `line`, which mustn't be read before.
        std::fclose(target);
        setCommandLine(line);
        std::free(line);
    }
    std::fclose(source);
}

void setCommandLine(char const* text) {
    size_t const length = std::strlen(text);
    // Each argument but the last takes at least one character and a blank, so `a b c`, of length
    // 5, fills all 5 / 2 + 1 = 3 entries. An empty line still gets one.
    size_t const maxArguments = length / 2 + 1;

    // Copied before the old line is freed, of which `text` may be a part.
    CommandLine line;
    line.whole = strdup(text);
    line.argumentTexts = static_cast<char*>(std::malloc(length + 1));
    line.arguments = static_cast<char**>(std::calloc(maxArguments, sizeof(char*)));
    // If an allocation failed, the count stays 0 and the getters find no arguments.
    if (line.whole && line.argumentTexts && line.arguments) {
        std::replace(line.whole, line.whole + length, '\r', ' ');
        std::replace(line.whole, line.whole + length, '\n', ' ');
        splitArguments(line);
    }
    freeCommandLine();
    commandLine = line;
}

void freeCommandLine() {
    std::free(commandLine.whole);
    std::free(commandLine.argumentTexts);
    std::free(commandLine.arguments);
    commandLine = {};
}

} // namespace detail
} // namespace crt
