#pragma once

#include <pugixml.hpp>

// Turning a description into a document in which each `<?include path?>` is followed by the contents of its
// file. Both log why they fail.
namespace anim::xml {

inline constexpr char const* readerLogModule = "NetworkReader";

/// Includes are relative to the file's folder.
bool loadFile(pugi::xml_document& document, char const* path);

/// Includes are taken as they stand.
bool loadString(pugi::xml_document& document, char const* text);

} // namespace anim::xml
