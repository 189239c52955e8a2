/*
 * Checks how text is cut and wrapped to a pixel width, in both its byte and its UTF-16 form. Each
 * test runs a table of text, width and expected result through the functions with a font whose
 * widths can be counted by hand, so that a failing case can be recalculated from its row alone.
 * The tests share nothing but that font, which holds no state worth keeping, and a fresh one is
 * made for each call.
 */
#include "font3/BaseFont.h"
#include "game/stringUtils/TextFitting.h"

#include <gtest/gtest.h>

namespace {

using namespace utils::stringUtils;

/// Every character is one pixel wide, except '#', which is ten.
struct RulerFont : font3::BaseFont {
    rtti::TypeId getTypeId() const override { return {}; }
    font3::NativeResolution const& getNativeResolution() const override { return resolution; }
    float getWordSpace() const override { return 1; }
    float getLetterSpace() const override { return 0; }
    float getLineSpace() const override { return 0; }
    float getMaxGlyphWidth() const override { return 10; }
    float getAscent() const override { return 1; }
    float getDescent() const override { return 0; }
    gfx::tex::Texture* getTexture() const override { return nullptr; }
    // No character has a glyph, so widths come from spacing and kerning alone: 1 of word space,
    // and for '#' another 9 of kerning.
    font3::BaseGlyph const* getGlyph(uint32_t) const override { return nullptr; }
    float getKerning(font3::BaseGlyph const*, uint32_t code) const override { return code == '#' ? 9 : 0; }

    font3::NativeResolution resolution = {};
};

struct Case {
    char const* text;
    float width;
    char const* expected;
};

TEST(TextFitting, KeepsTheLongestBeginningThatFits) {
    // A character that does not fit ends the text, even if a later one would: "#a" in 5 pixels
    // gives nothing, although 'a' needs only 1. Null stays null and does not become an empty text.
    Case const cases[] = {{"abcd", 3, "abc"}, {"abcd", 9, "abcd"}, {"#a", 5, ""},
                          {"abcd", -1, ""},   {"", 5, ""},         {nullptr, 5, nullptr}};
    for (auto const& [text, width, expected] : cases) {
        // EXPECT_STREQ tells null from "", so the null case is a real check.
        EXPECT_STREQ(getMaxStrChar(RulerFont(), text, width).strC(), expected);
    }
}

TEST(TextFitting, WrapsAtBlanksAndCutsLongWords) {
    // The blank at which a line is broken gives way to the line feed, and further blanks stay:
    // "aaa  bbb" becomes "aaa ", then "bbb". Two rows come back unwrapped although they are too
    // wide: one at a width of only 1.5 pixels, one because it already contains a line feed. A '#'
    // is wider than the whole line and still gets a line of its own, so wrapping makes progress at
    // any character.
    Case const cases[] = {
        {"a b\nc", 9, "a b\nc"},
        {"aaa bbb", 1.5f, "aaa bbb"},
        {"aaa bbb", 5.5f, "aaa\nbbb"},
        {"aaa\tbbb", 5.5f, "aaa\nbbb"},
        {"aaa  bbb", 4.5f, "aaa \nbbb"},
        {"aa bb cc dd", 5, "aa bb\ncc dd"},
        {"aaa bbb\nccc", 5.5f, "aaa bbb\nccc"},
        {"abcdefghi", 3.5f, "abc\ndef\nghi"},
        {"a bcdefgh i", 3.5f, "a\nbcd\nefg\nh i"},
        {"#", 3, "#"},
        {"a##b # c", 3, "a\n#\n#\nb\n#\n c"},
        // Blanks in front of a line's first word take no room.
        {"aaaa  bbbb", 4, "aaaa\n bbbb"},
        {"aaaa   bbbb cc", 4.5f, "aaaa\n  bbbb\ncc"},
        {"aaaa  bbbbb c", 4.5f, "aaaa\n bbbb\nb c"},
        {"a\n  bbbb", 4.5f, "a\n  bbbb"},
        {nullptr, 3, nullptr},
    };
    for (auto const& [text, width, expected] : cases) {
        EXPECT_STREQ(wordWrapChar(RulerFont(), text, width).strC(), expected);
    }
}

TEST(TextFitting, NeverCutsACharacterOfTwoUnits) {
    struct WideCase {
        char16_t const* text;
        float width;
        std::u16string_view beginning;
        std::u16string_view wrapped;
    };
    // An emoji takes two units and so 2 pixels. In the first row 'a' and half an emoji would fill
    // the 2 pixels exactly, but the result stops after 'a'.
    WideCase const cases[] = {
        {u"a😀😀b", 2, u"a", u"a\n😀\n😀\nb"},
        {u"a😀😀b", 4.5f, u"a😀", u"a😀\n😀b"},
        {u"😀 😀😀", 3, u"😀 ", u"😀\n😀\n😀"},
    };
    auto const wide = [](char16_t const* text) { return reinterpret_cast<utils::Utf16 const*>(text); };
    // The view points into the string it is given and ends at the first zero unit. It may be used
    // only within the expression that made the string.
    auto const view = [](wstring const& text) {
        return std::u16string_view(reinterpret_cast<char16_t const*>(text.strW()));
    };
    for (auto const& [text, width, beginning, wrapped] : cases) {
        EXPECT_EQ(view(getMaxStrWChar(RulerFont(), wide(text), width)), beginning);
        EXPECT_EQ(view(wordWrapWChar(RulerFont(), wide(text), width)), wrapped);
    }
}

TEST(TextFitting, CutsEvenAnEndlessWord) {
    std::string const word(16000, 'x');
    // 40 characters fit in 40.5 pixels, so 16000 make 400 lines with 399 breaks. No blank gives
    // way to a break here, so each one adds to the length: 16399.
    EXPECT_EQ(wordWrapChar(RulerFont(), word.c_str(), 40.5f).length(), word.size() + word.size() / 40 - 1);
}

} // namespace
