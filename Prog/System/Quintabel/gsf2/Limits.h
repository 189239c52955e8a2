#pragma once

#include <cstddef>

// The sizes that a setup file's texts must stay below. Paths stay below `ovsMaxPath`.
namespace gsf2 {

/// Section kinds, pragmas, and the targets and options of references.
inline constexpr size_t keywordCapacity = 32;
/// The names of sections, types, variables and directives.
inline constexpr size_t nameCapacity = 128;
inline constexpr size_t stringCapacity = 1024;
inline constexpr size_t textSectionCapacity = 8192;

} // namespace gsf2
