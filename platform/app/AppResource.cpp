/*
 * Looks up texts in a table loaded at construction, and decodes a picture anew on each request, so
 * the caller owns a separate bitmap each time.
 */
#include "platform/app/AppResource.h"

#include "platform/base/Log.h"
#include "platform/media/Image.h"

namespace Tizen::App {

AppResource::AppResource() {
    _strings.Construct("/Res/strings.ini", false);
}

result AppResource::GetString(Base::String const& id, Base::String& text) const {
    result const found = _strings.GetValue("Strings", id, text);
    // The insertion succeeds only for an id not seen before, which limits the log to one line per
    // id.
    if (IsFailed(found) && _reportedIds.insert(id.GetUnits()).second) {
        platform::log(platform::logTag, "res/strings.ini has no text \"%s\"", id.ToUtf8().c_str());
    }
    return found;
}

std::unique_ptr<Graphics::Bitmap> AppResource::GetBitmapN(Base::String const& fileName) const {
    return Media::Image().DecodeN("/Res/" + fileName, Graphics::PixelFormat::Argb8888);
}

} // namespace Tizen::App
