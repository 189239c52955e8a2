#pragma once

#include "platform/base/String.h"

#include <optional>

namespace platform {

/// The host's path for a platform path: "/Home/" is the data folder and "/Res/" the resource folder.
std::string hostPath(Tizen::Base::String const& path);

/// The whole contents of a regular file at a host path, or nothing.
std::optional<std::string> readWholeFile(std::string const& path);

enum class Replacement { Done, NotOpened, NotWritten };

/// Gives the file at a host path new contents in one step: after a failure, and whenever the process dies,
/// the file has either the old ones or the new. Creates missing folders. One thread at a time for each path.
Replacement replaceFile(std::string const& path, std::string_view contents);

} // namespace platform
