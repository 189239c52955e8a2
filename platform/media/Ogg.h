#pragma once

#include "platform/media/Sound.h"

#include <optional>
#include <string>

namespace platform {

/// Decodes a whole Ogg Vorbis file. Nothing when it is missing, damaged or empty.
std::optional<Sound> readOgg(std::string const& path);

} // namespace platform
