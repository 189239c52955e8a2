/*
 * Formats diagnostics in a stack buffer and sends them to the diverted sink or, without one, to
 * standard error. The printing functions here all end in `debugOutput`, and the only shared state
 * is two atomics that need no run-time initialisation.
 */
#include "crt/Output.h"

#include <atomic>
#include <cinttypes>
#include <cstdarg>
#include <cstdio>

namespace crt::detail {
namespace {

constexpr size_t outputBufferSize = 16 * 1024;

constinit std::atomic<DebugOutputSink> divertedTo = nullptr;
constinit std::atomic<bool> assertionReported = false;

} // namespace

void output(char const* format, ...) {
    char text[outputBufferSize];
    va_list arguments;
    va_start(arguments, format);
    // Longer text is cut to 16383 characters, since the terminator takes the last byte.
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    debugOutput("crt-output", text);
}

void outputString(char const* text) {
    // Passed as an argument, so percent signs in the text are printed and not interpreted.
    output("%s", text);
}

void outputSeparator() {
    outputString("================================================================\n");
}

void printFatalError(char const* text, char const* componentName, void const* codeLocation) {
    outputSeparator();
    output("Fatal error: %s\n", text);
    output("..code localtion: 0x%08" PRIxPTR "\n", reinterpret_cast<uintptr_t>(codeLocation));
    output("..component name: %s\n", componentName);
}

void reportAssertion(char const* file, int line, char const* condition, char const* message) {
    // The exchange lets exactly one thread through, even when several fail at once.
    if (assertionReported.exchange(true)) {
        return;
    }
    output("Assert failure in file '%s' at line %d:\n", file, line);
    if (message) {
        output("Condition '%s' is false: %s\n", condition, message);
    } else {
        output("Condition '%s' is false\n", condition);
    }
}

void debugOutput(char const* tag, char const* text) {
    // Loaded once, so a sink removed by another thread meanwhile can't turn into a null call.
    if (DebugOutputSink sink = divertedTo.load()) {
        sink(tag, text);
    } else {
        std::fputs(text, stderr);
    }
}

DebugOutputSink setDebugOutputSink(DebugOutputSink sink) {
    return divertedTo.exchange(sink);
}

} // namespace crt::detail
