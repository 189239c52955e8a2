#pragma once

#include "datamng/ExtPtr.h"

#include <optional>
#include <string>
#include <string_view>

namespace gfx::tex {
class Texture;
}

// What the loaders of emitter sources share. Every failure is logged.
namespace part::ext {

/// All the bytes of a file.
std::optional<std::string> readSourceFile(std::string const& path);

/// The texture of this name, loaded; or null.
datamng::ExtPtr<gfx::tex::Texture> loadTexture(std::string_view name);

/// A terminated copy in the library's pool, or null when that is exhausted; and its end.
char const* copyToPool(std::string_view text);
void freeInPool(char const* text);

} // namespace part::ext
