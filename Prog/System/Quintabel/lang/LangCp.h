#pragma once

#include "str/Utf.h"

namespace ovs {

/// Converts between single-byte text and UTF-16 through a table. It has no state, so any thread may use it.
class LANG_CP {
public:
    /// `table` holds the unit of each of the 256 bytes, and must outlive the code page.
    constexpr LANG_CP(utils::Utf16 const* table, char defaultChar)
        : _table(table), _defaultChar(defaultChar) {}

    /// Both terminate the destination, cutting the text if they must, and answer the characters converted:
    /// all of `capacity` when the text was cut. Null or no room gives -1 here.
    virtual int toUnicode(char const* source, utils::Utf16* destination, unsigned capacity) const;
    /// A unit that the table lacks becomes the default character. Null or no room gives 0.
    virtual int fromUnicode(utils::Utf16 const* source, char* destination, unsigned capacity) const;

private:
    utils::Utf16 const* _table;
    char _defaultChar;
};

/// The "code page" of UTF-8 text. It converts one way only.
class LANG_UTF16 final : public LANG_CP {
public:
    constexpr LANG_UTF16() : LANG_CP(nullptr, ' ') {}

    /// Stops at ill-formed input and zero-fills the rest. Answers the units written.
    int toUnicode(char const* source, utils::Utf16* destination, unsigned capacity) const override;
    int fromUnicode(utils::Utf16 const*, char*, unsigned) const override { return 0; }
};

/// The Windows code pages; their unassigned bytes map to 0. The Hebrew one also lacks most of 0xA0 to 0xBF.
extern LANG_CP const LangCPUnicodeCE1250;
extern LANG_CP const LangCPUnicodeCyr1251;
extern LANG_CP const LangCPUnicodeWE1252;
extern LANG_CP const LangCPUnicodeWE1255;
/// Maps space, digits, '@' and letters to the Shift JIS codes of their full-width forms, and the rest as
/// 1250.
extern LANG_CP const LangCPShiftJIS;
extern LANG_UTF16 const LangCPUTF16;

} // namespace ovs
