#pragma once

#include "lang/WideText.h"

#include <string>

/// A comparable copy; "<null>" for null.
inline std::u16string wide(utils::Utf16 const* text) {
    return text ? std::u16string(text, text + utils::wideText(text).size()) : u"<null>";
}
