#pragma once

/// The process's command line. It is read once, before the pools exist, and is valid until the static
/// objects are gone; any thread may read it.
namespace crt {

/// The whole line, with line breaks turned into blanks.
char const* getCommandLine();

/// Arguments are separated by blanks and grouped by double quotes, which are dropped. Argument 0 is the
/// program.
unsigned getCommandLineArgCount();
/// Null when `index` is not below the count.
char const* getCommandLineArg(unsigned index);

/// Whether a whole argument equals `name`, ignoring case.
bool hasCommandLineFlag(char const* name);
/// The argument after the flag `name`, or null.
char const* getCommandLineValue(char const* name);
/// The rest of the last argument that begins with `prefix` (such as "-lua.startup="), or null. Case counts.
char const* getCommandLineSuffix(char const* prefix);

namespace detail {

/// `file` holds the arguments, each with its terminator.
void readCommandLine(char const* file = "/proc/self/cmdline");
/// Replaces the line; texts handed out earlier become invalid, so only while no other thread reads it.
void setCommandLine(char const* line);
void freeCommandLine();

} // namespace detail
} // namespace crt
