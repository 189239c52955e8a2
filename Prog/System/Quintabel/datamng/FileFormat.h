#pragma once

#include "cstl/ImageLayout.h"

#include <cstdint>

/// The constants of data-manager files, which docs/formats.md describes.
namespace datamng::format {

inline constexpr uint32_t marker = 0x11223344;

/// The marker and the size of the header payload.
inline constexpr uint32_t preambleSize = 8;

/// Images hold this target's own objects, so each target refuses the other's files by their version.
inline constexpr uint32_t version = cstl::hasBindingLayout ? 0x1200000B : 0x1240000B;

inline constexpr uint32_t sectionEntrySize = 28;

/// A section's data starts at the next multiple of this in the file.
inline constexpr uint32_t sectionOffsetAlignment = 4;

inline constexpr uint32_t noPostLoader = 0;
inline constexpr uint32_t datacompilePostLoader = 0x44434D50;

} // namespace datamng::format
