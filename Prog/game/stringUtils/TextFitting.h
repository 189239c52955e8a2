#pragma once

#include "cstl/StringDC.h"
#include "str/Utf.h"

namespace font3 {
class BaseFont;
}

/// Fits texts into a width of pixels. The 8-bit forms take each byte for a character. A null text gives a
/// string without a buffer.
namespace utils::stringUtils {

struct cstring : cstl::StringDC<char> {
    /// Null without a buffer.
    char const* strC() const { return data(); }
};

struct wstring : cstl::StringDC<Utf16> {
    /// Null without a buffer.
    Utf16 const* strW() const { return data(); }
};

/// The longest beginning that is no wider than `width`.
cstring getMaxStrChar(font3::BaseFont const& font, char const* text, float width);
wstring getMaxStrWChar(font3::BaseFont const& font, Utf16 const* text, float width);

/// Turns blanks and tabs into newlines where a line would be too wide, and cuts words that are. A line that
/// ends in a newline of its own is measured only up to its last blank, and nothing is wrapped to a width
/// below that of "WW": screen layouts rely on both.
cstring wordWrapChar(font3::BaseFont const& font, char const* text, float width);
wstring wordWrapWChar(font3::BaseFont const& font, Utf16 const* text, float width);

} // namespace utils::stringUtils
