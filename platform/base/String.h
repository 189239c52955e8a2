#pragma once

#include "platform/base/Object.h"
#include "platform/base/Result.h"

#include <string>
#include <string_view>

namespace Tizen::Base {

/// The platform's text. Lengths and indices count UTF-16 code units; 8-bit texts are UTF-8, and a malformed
/// sequence in one becomes U+FFFD.
class String : public Object {
public:
    static constexpr int NotFound = -1;

    String() = default;
    /// A null pointer gives the empty text.
    String(char const* utf8);
    String(wchar_t const* text);
    String(std::string const& utf8);
    explicit String(std::string_view utf8);
    explicit String(std::u16string units);

    /// Formats like printf into at most `maxLength` characters.
    [[gnu::format(printf, 2, 3)]] static String Format(int maxLength, char const* format, ...);

    int GetLength() const { return static_cast<int>(_units.size()); }
    bool IsEmpty() const { return _units.empty(); }
    std::u16string const& GetUnits() const { return _units; }
    /// An unpaired surrogate becomes U+FFFD.
    std::string ToUtf8() const;

    bool StartsWith(String const& text) const { return _units.starts_with(text._units); }
    bool EndsWith(String const& text) const { return _units.ends_with(text._units); }
    /// Where `text` first occurs at or after `start`, or `NotFound`.
    int IndexOf(String const& text, int start = 0) const;
    /// The part of the range that lies inside the text.
    String SubString(int start, int length) const;
    String SubString(int start) const { return SubString(start, GetLength()); }

    void Clear() { _units.clear(); }
    void Append(String const& text) { _units += text._units; }
    /// Removes white space from both ends.
    void Trim();

    friend bool operator==(String const& a, String const& b) { return a._units == b._units; }
    friend String operator+(String const& a, String const& b) { return String(a._units + b._units); }

private:
    std::u16string _units;
};

} // namespace Tizen::Base
