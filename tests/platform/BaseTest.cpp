/*
 * Checks the basic value types: strings, encodings, numbers and dates. The tests are independent
 * and mostly go through tables of good and bad input. They pin down two ways of dealing with bad
 * input: a String replaces what is malformed and carries on, while encodings and parsers refuse it
 * with a result code or null.
 */
#include "platform/base/DateTime.h"
#include "platform/base/Encoding.h"
#include "platform/base/Numbers.h"

#include <gmock/gmock.h>

using namespace Tizen;
using namespace Tizen::Base;

TEST(String, ConvertsAsTheCompilerDoesAndReplacesWhatIsMalformed) {
    // A broken sequence gives one replacement character, however many bytes it has: a stray
    // continuation byte, a cut-off sequence, an overlong form, an encoded surrogate and a value
    // above U+10FFFF.
    std::pair<char const*, std::u16string> const cases[] = {
        {"aé€😀", u"aé€😀"},       {"a\x80z", u"a\uFFFDz"},     {"\xE2\x82z", u"\uFFFDz"},
        {"\xC0\xAF", u"\uFFFD"}, {"\xED\xA0\x80", u"\uFFFD"}, {"\xF4\x90\x80\x80", u"\uFFFD"},
    };
    for (auto const& [utf8, units] : cases) {
        EXPECT_EQ(String(utf8).GetUnits(), units);
    }
    EXPECT_EQ(String(L"aé€😀").ToUtf8(), "aé€😀");
    // The emoji is two units long, so this leaves the second half of a surrogate pair, which has
    // no UTF-8 form.
    EXPECT_EQ(String("😀").SubString(1).ToUtf8(), "\uFFFD");
    // The limit counts characters and not bytes: three euro signs are nine bytes.
    EXPECT_EQ(String::Format(3, "%s", "€€€€").ToUtf8(), "€€€");
}

TEST(Encoding, GivesTerminatedBytesAndRefusesMalformedText) {
    auto const utf16 = Text::Encoding::GetEncodingN("UTF-16LE");
    auto const bytes = utf16->GetBytesN("a€");
    // The limit leaves out the terminator, a whole two-byte unit that can be read just behind it.
    EXPECT_EQ(bytes->GetLimit(), 4);
    EXPECT_THAT(std::vector(bytes->GetPointer(), bytes->GetPointer() + 6),
                testing::ElementsAre('a', 0, 0xAC, 0x20, 0, 0));
    String text;
    EXPECT_EQ(utf16->GetString(*bytes, text), Result::Success);
    EXPECT_EQ(text.ToUtf8(), "a€");

    auto const utf8 = Text::Encoding::GetEncodingN("UTF-8");
    // Read as UTF-8, the third byte, 0xAC, continues a character that was not begun.
    EXPECT_EQ(utf8->GetString(*bytes, text), Result::InvalidFormat);
    EXPECT_EQ(utf8->GetBytesN(String("😀").SubString(1)), nullptr);
    EXPECT_EQ(Text::Encoding::GetEncodingN("KOI8-R"), nullptr);
}

TEST(Numbers, ParseOnlyWholeTexts) {
    // Marks a case that has to fail and must leave the variable alone. No case may therefore
    // expect 77 as a parsed value.
    constexpr int untouched = 77;
    std::pair<char const*, int> const cases[] = {{"-12", -12},       {"+5", 5},
                                                 {"5;", untouched},  {"", untouched},
                                                 {"+-5", untouched}, {"2147483648", untouched}};
    for (auto const& [text, expected] : cases) {
        int value = untouched;
        EXPECT_EQ(IsFailed(Integer::Parse(text, value)), expected == untouched) << text;
        EXPECT_EQ(value, expected) << text;
    }
    double price = 0;
    EXPECT_EQ(Double::Parse("0.99", price), Result::Success);
    EXPECT_EQ(Double::Parse("nan", price), Result::InvalidFormat);
    // The refused "nan" has left the earlier price in place.
    EXPECT_EQ(Double::ToString(price).ToUtf8(), "0.99");
}

TEST(DateTime, ParsesRealDatesOnly) {
    DateTime date;
    EXPECT_EQ(date.ToString().ToUtf8(), "0001-01-01 00:00:00");
    ASSERT_EQ(DateTime::Parse("02/28/2024 23:59:30", date), Result::Success);
    // 45 seconds after 23:59:30 it is 00:00:15 on the next day, which is the 29th because 2024 is
    // a leap year.
    date.AddSeconds(45);
    EXPECT_EQ(date.ToString().ToUtf8(), "2024-02-29 00:00:15");
    for (char const* text :
         {"2023-02-29 00:00:00", "2024-01-01 24:00:00", "2024-01-01", "2024-01-01 00:00:00x", ""}) {
        EXPECT_EQ(DateTime::Parse(text, date), Result::InvalidFormat) << text;
    }
}
