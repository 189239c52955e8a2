/*
 * Gives the held font back before taking another, and leaves the library alone when the weak
 * pointer has expired.
 */
#include "font3/OwnedFont.h"

#include "font3/FontLibrary.h"

namespace font3 {

void OwnedFont::reset(BaseFont* font) {
    if (_font) {
        FontLibrary::instance()->destroyFont(_font.get());
    }
    _font = font;
}

BaseFont* OwnedFont::get() const {
    return _font.get();
}

} // namespace font3
