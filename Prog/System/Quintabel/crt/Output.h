#pragma once

/// Diagnostics that must work where the log can't: before the pools exist, inside them, and after they are
/// gone. Nothing here allocates, and any thread may call it.
namespace crt::detail {

/// Prints at most 16 KB to the debug output.
[[gnu::format(printf, 1, 2)]] void output(char const* format, ...);
void outputString(char const* text);
void outputSeparator();

/// Reports a fault of a component. It only prints: the caller decides whether the program can go on.
void printFatalError(char const* text, char const* componentName, void const* codeLocation);

/// Prints the first failed assertion of the process; later ones are usually its consequences.
void reportAssertion(char const* file, int line, char const* condition, char const* message);

/// The platform's debug output, which is standard error.
void debugOutput(char const* tag, char const* text);

/// Diverts the debug output (null restores it) and returns the previous sink.
using DebugOutputSink = void (*)(char const* tag, char const* text);
DebugOutputSink setDebugOutputSink(DebugOutputSink sink);

} // namespace crt::detail
