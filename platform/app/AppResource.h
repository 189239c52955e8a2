#pragma once

#include "platform/graphics/Bitmap.h"
#include "platform/io/Registry.h"

#include <set>

namespace Tizen::App {

/// The texts and pictures of the resource folder. UI thread only.
class AppResource {
public:
    /// Reads res/strings.ini.
    AppResource();

    /// A missing id is logged, once, and leaves `text` alone.
    result GetString(Base::String const& id, Base::String& text) const;
    /// Null, and logged, when the file is missing or is no PNG.
    std::unique_ptr<Graphics::Bitmap> GetBitmapN(Base::String const& fileName) const;

private:
    Io::Registry _strings;
    mutable std::set<std::u16string> _reportedIds;
};

} // namespace Tizen::App
