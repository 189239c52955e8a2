#pragma once

namespace font3 {
class BaseFont;
}

namespace gmd {

/// Makes the named font, or the default one for null. Gives null while the library is stopped, and when it
/// fails, which is logged for the primitive `user`.
font3::BaseFont* createFont(char const* name, char const* user);

} // namespace gmd
