/*
 * Gets a font for a primitive from the font library.
 */
#include "gmd/CreateFont.h"

#include "font3/FontLibrary.h"
#include "ovs/Log.h"

namespace gmd {

font3::BaseFont* createFont(char const* name, char const* user) {
    font3::FontLibrary* const library = font3::FontLibrary::instance();
    // A stopped library gives null without a log entry; only a failed creation is logged.
    if (!library) {
        return nullptr;
    }
    font3::BaseFont* const font = name ? library->createFont(name) : library->createDefaultFont();
    if (!font) {
        OVS_LOG_ERROR("gmd") << user << " primitive failed to set new font: " << (name ? name : "");
    }
    return font;
}

} // namespace gmd
