/*
 * Makes fonts through the library and gives them back to it.
 */
#include "gmd/OwnedFont.h"

#include "font3/FontLibrary.h"
#include "ovs/Log.h"

namespace gmd {

font3::BaseFont* OwnedFont::create(char const* name, char const* user) {
    font3::FontLibrary* const library = font3::FontLibrary::instance();
    if (!library) {
        return nullptr;
    }
    font3::BaseFont* const font = name ? library->createFont(name) : library->createDefaultFont();
    if (!font) {
        OVS_LOG_ERROR("gmd") << user << " primitive failed to set new font: " << (name ? name : "");
    }
    return font;
}

void OwnedFont::reset(font3::BaseFont* font) {
    // The pointer empties itself when the library takes the font along, so a font that is still
    // here means that there is a library to call.
    if (_font) {
        font3::FontLibrary::instance()->destroyFont(_font.get());
    }
    _font = font;
}

} // namespace gmd
