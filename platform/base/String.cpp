/*
 * Holds text as UTF-16 units and converts at the edges through the Unicode helpers. Searching,
 * cutting and trimming count units alone, so a cut can fall between the halves of a surrogate
 * pair. Negative positions count as 0.
 */
#include "platform/base/String.h"

#include "platform/base/Unicode.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>

namespace Tizen::Base {

String::String(char const* utf8) : String(std::string_view(utf8 ? utf8 : "")) {}

String::String(wchar_t const* text) {
    for (; text && *text; ++text) {
        platform::appendUtf16(_units, static_cast<char32_t>(*text));
    }
}

String::String(std::string const& utf8) : String(std::string_view(utf8)) {}

String::String(std::string_view utf8) : _units(platform::toUtf16(utf8)) {}

String::String(std::u16string units) : _units(std::move(units)) {}

String String::Format(int maxLength, char const* format, ...) {
    // A UTF-16 unit needs at most 3 UTF-8 bytes, so a `maxLength` of 10 gives 31 bytes with the
    // terminator; `SubString` then makes the exact cut.
    constexpr size_t maxBytesPerUnit = 3;
    std::string buffer(std::max(maxLength, 0) * maxBytesPerUnit + 1, '\0');
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(buffer.data(), buffer.size(), format, arguments);
    va_end(arguments);
    return String(buffer.c_str()).SubString(0, maxLength);
}

std::string String::ToUtf8() const {
    return platform::toUtf8(_units);
}

int String::IndexOf(String const& text, int start) const {
    size_t const index = _units.find(text._units, std::max(start, 0));
    return index == std::u16string::npos ? NotFound : static_cast<int>(index);
}

String String::SubString(int start, int length) const {
    // `substr` throws for a start beyond the end, hence the clamp; it shortens a too large length
    // itself.
    return String(_units.substr(std::clamp(start, 0, GetLength()), std::max(length, 0)));
}

void String::Trim() {
    constexpr std::u16string_view blanks = u" \t\r\n\v\f";
    // For blanks only, `npos + 1` wraps to 0 and everything is erased.
    _units.erase(_units.find_last_not_of(blanks) + 1);
    _units.erase(0, _units.find_first_not_of(blanks));
}

} // namespace Tizen::Base
