#pragma once

#include "font3/BaseFont.h"

namespace gmd {

/// A font of the library that goes back to it with this object. The library may stop first and take its fonts
/// along, which leaves this one empty.
class OwnedFont {
public:
    OwnedFont() = default;
    OwnedFont(OwnedFont const&) = delete;
    OwnedFont& operator=(OwnedFont const&) = delete;
    ~OwnedFont() { reset(nullptr); }

    /// Makes the named font, or the default one for null. Gives null while the library is stopped, and when
    /// it fails, which is logged for the `user`.
    static font3::BaseFont* create(char const* name, char const* user);

    /// Gives the present font back, and takes over `font`.
    void reset(font3::BaseFont* font);

    font3::BaseFont* get() const { return _font.get(); }

private:
    cstl::WeakPtr<font3::BaseFont> _font;
};

} // namespace gmd
