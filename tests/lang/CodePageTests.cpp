/*
 * Compares the conversion tables between single bytes and 16-bit units with Python's codecs,
 * spot-checks the Shift-JIS page, and tests how conversions behave when the buffer is too short.
 * Most checks convert one byte at a time through unitOf.
 */
#include "lang/LangCp.h"
#include "tests/lang/Wide.h"
#include "tests/support/python_peer/PythonPeer.h"

#include <gtest/gtest.h>

namespace {

using namespace ovs;
using utils::Utf16;

Utf16 unitOf(LANG_CP const& codePage, int byte) {
    char const text[] = {static_cast<char>(byte), '\0'};
    // One place for the unit and one for the terminator, which the conversion counts as part of
    // the buffer.
    Utf16 units[2];
    codePage.toUnicode(text, units, 2);
    return units[0];
}

TEST(CodePages, AgreeWithPythonInBothDirections) {
    std::pair<char const*, LANG_CP const*> const pages[] = {{"cp1250", &LangCPUnicodeCE1250},
                                                            {"cp1251", &LangCPUnicodeCyr1251},
                                                            {"cp1252", &LangCPUnicodeWE1252},
                                                            {"cp1255", &LangCPUnicodeWE1255}};
    for (auto const& [name, page] : pages) {
        support::PythonPeer python("tests/lang/code_page.py", {name});
        // Starts at 1 because byte 0 would be an empty string.
        for (int byte = 1; byte < 256; ++byte) {
            // This page leaves out 0xA0 to 0xBF except for three bytes, which differs from Python,
            // so zero is expected there.
            bool const isLeftOut = page == &LangCPUnicodeWE1255 && byte >= 0xA0 && byte <= 0xBF &&
                                   byte != 0xA4 && byte != 0xAA && byte != 0xBA;
            // Python sends one line per byte. It has to be read even for a byte that is left out,
            // or the following ones would be compared with the wrong line.
            auto const assigned = static_cast<Utf16>(std::stoi(python.readLine()));
            Utf16 const units[] = {isLeftOut ? Utf16{0} : assigned, 0};
            ASSERT_EQ(unitOf(*page, byte), units[0]) << name << " " << byte;

            char back[2];
            page->fromUnicode(units, back, 2);
            ASSERT_EQ(back[0], units[0] != 0 ? byte : 0) << name << " " << byte;
        }
    }
}

TEST(CodePages, ShiftJisHasTheFullWidthForms) {
    // The units hold two-byte Shift-JIS codes rather than Unicode: '9' is 0x824F + 9 = 0x8258. A
    // character such as '[' stays as it is.
    std::pair<int, Utf16> const cases[] = {{' ', 0x8140}, {'9', 0x8258}, {'@', 0x8197}, {'Z', 0x8279},
                                           {'a', 0x8281}, {'[', '['},    {0x8C, 0x015A}};
    for (auto const& [byte, unit] : cases) {
        EXPECT_EQ(unitOf(LangCPShiftJIS, byte), unit) << byte;
    }
}

TEST(CodePages, CutAndTerminateInsideTheBuffer) {
    // The ones serve as markers: units[4] lies beyond the capacity of 4 passed below and must
    // still be 1 at the end.
    Utf16 units[5] = {1, 1, 1, 1, 1};
    EXPECT_EQ(LangCPUnicodeWE1252.toUnicode("abcdef", units, 0), -1);
    EXPECT_EQ(LangCPUnicodeWE1252.toUnicode("abcdef", units, 4), 4);
    EXPECT_EQ(wide(units), u"abc");
    // This page returns 3, without the terminator, where the one above returned 4 for the same
    // capacity.
    EXPECT_EQ(LangCPUTF16.toUnicode("я€xyz", units, 4), 3);
    EXPECT_EQ(wide(units), u"я€x");
    EXPECT_EQ(units[4], 1);

    char bytes[] = "?????";
    EXPECT_EQ(LangCPUnicodeWE1252.fromUnicode(units, bytes + 1, 0), 0);
    EXPECT_STREQ(bytes, "?????");
    EXPECT_EQ(LangCPUnicodeWE1252.fromUnicode(units, bytes, 3), 3);
    // The Cyrillic letter does not exist in this page and becomes a space, the euro sign becomes
    // 0x80, and the x is cut to make room for the terminator.
    EXPECT_STREQ(bytes, " \x80");
}

} // namespace
