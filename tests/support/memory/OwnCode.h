#pragma once

#include <cstdint>

namespace support {

/// Whether the request that the calling thread is making from `codeAddr` is the program's rather than a
/// shared library's. Work done by the standard library counts for whoever called it.
bool isCalledByOwnCode(void const* codeAddr);

/// An address as the program's file has it, wherever the program was loaded.
uintptr_t offsetInProgram(void const* codeAddr);

} // namespace support
