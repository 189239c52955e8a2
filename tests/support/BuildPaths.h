#pragma once

/// Where this build lies, for tests that read its files or start its programs.
namespace support {

extern char const* const sourceDir;
extern char const* const buildDir;

/// What to put before a program of this build in order to run it; empty in a native build.
extern char const* const emulator;

/// The build machine's interpreter, for test peers and outside oracles.
extern char const* const python;

} // namespace support
