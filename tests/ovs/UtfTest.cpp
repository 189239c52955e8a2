/*
 * Checks the conversions between UTF-8, UTF-16 and UTF-32 against Python's codecs and against
 * small pieces of bad input. The helper run gives a converter a buffer of a chosen size and
 * reports its result, how much input it took and what it wrote. The first test starts Python
 * through a pipe, so it needs the interpreter that support::python names.
 */
#include "str/Utf.h"

#include "tests/support/BuildPaths.h"

#include <gmock/gmock.h>

#include <array>
#include <cstdio>

using namespace utils;
using testing::ElementsAre;

namespace {

/// Every Unicode scalar value, in order, as Python encodes it.
template <class Unit>
std::vector<Unit> allCharactersFromPython(std::string const& codec) {
    std::string const command =
        std::string(support::python) +
        " -c \"import sys; sys.stdout.buffer.write(''.join(chr(c) for c in range(0x110000)"
        " if not 0xD800 <= c <= 0xDFFF).encode('" +
        codec + "'))\"";
    // No character takes more than 4 bytes in these encodings, so the whole output fits. The 0x800
    // surrogates are left out, so fread meets the end of the pipe before the buffer is full.
    std::vector<Unit> units(4 * 0x110000 / sizeof(Unit));
    FILE* pipe = popen(command.c_str(), "r");
    units.resize(std::fread(units.data(), sizeof(Unit), units.size(), pipe));
    EXPECT_EQ(pclose(pipe), 0);
    return units;
}

template <class To>
struct Conversion {
    UtfResult result;
    size_t consumed;
    std::vector<To> units;
};

template <class From, class To>
Conversion<To> run(UtfResult (*convert)(From const**, From const*, To**, To*, UtfMode),
                   std::vector<From> const& input, size_t room, UtfMode mode = UtfMode::Strict) {
    std::vector<To> units(room);
    From const* source = input.data();
    To* target = units.data();
    UtfResult const result = convert(&source, source + input.size(), &target, target + room, mode);
    units.resize(target - units.data());
    return {result, static_cast<size_t>(source - input.data()), std::move(units)};
}

} // namespace

TEST(Utf, AgreesWithPythonOnEveryCharacter) {
    auto const utf8 = allCharactersFromPython<char>("utf-8");
    auto const utf16 = allCharactersFromPython<Utf16>("utf-16-le");
    auto const utf32 = allCharactersFromPython<Utf32>("utf-32-le");
    ASSERT_EQ(utf32.size(), 0x110000u - 0x800);

    EXPECT_TRUE(run(convertUtf8ToUtf16, utf8, utf16.size()).units == utf16);
    EXPECT_TRUE(run(convertUtf16ToUtf8, utf16, utf8.size()).units == utf8);
    EXPECT_TRUE(run(convertUtf32ToUtf16, utf32, utf16.size()).units == utf16);
    EXPECT_TRUE(run(convertUtf16ToUtf32, utf16, utf32.size()).units == utf32);
}

TEST(Utf, StopsAtTheStartOfABadSequence) {
    // C0 80 and E0 9F BF are longer than their values need, ED A0 80 would be the surrogate
    // 0xD800, and F4 90 80 80 would be 0x110000. E2 82 could still be completed by another byte,
    // so it counts as exhausted. The last character needs two UTF-16 units, but the letter a has
    // used one of the two places.
    std::pair<std::string, UtfResult> const cases[] = {
        {"a\xC0\x80", UtfResult::SourceIllegal},
        {"a\xED\xA0\x80", UtfResult::SourceIllegal},
        {"a\xE0\x9F\xBF", UtfResult::SourceIllegal},
        {"a\xF4\x90\x80\x80", UtfResult::SourceIllegal},
        {"a\x80", UtfResult::SourceIllegal},
        {"a\xF8\x88\x80\x80\x80", UtfResult::SourceIllegal},
        {"a\xC3z", UtfResult::SourceIllegal},
        {"a\xE2\x82", UtfResult::SourceExhausted},
        {"a\xF0\x9F\x98\x80", UtfResult::TargetExhausted},
    };
    for (auto const& [text, result] : cases) {
        auto const conversion = run(convertUtf8ToUtf16, std::vector(text.begin(), text.end()), 2);
        EXPECT_EQ(conversion.result, result) << text;
        EXPECT_EQ(conversion.consumed, 1u);
        EXPECT_THAT(conversion.units, ElementsAre('a'));
    }
}

TEST(Utf, TreatsImpossibleValuesByMode) {
    // Strict conversion from UTF-32 reports the impossible value, leaves it out and goes on to the
    // letter behind it.
    auto const skipped = run(convertUtf32ToUtf16, {0x110000, 'a'}, 4);
    EXPECT_EQ(skipped.result, UtfResult::SourceIllegal);
    EXPECT_THAT(skipped.units, ElementsAre('a'));
    EXPECT_THAT(run(convertUtf32ToUtf16, {0x110000, 0xD800}, 4, UtfMode::Lenient).units,
                ElementsAre(0xFFFD, 0xFFFD));

    EXPECT_EQ(run(convertUtf16ToUtf32, {0xD800, 'a'}, 4).result, UtfResult::SourceIllegal);
    EXPECT_EQ(run(convertUtf16ToUtf32, {0xD800}, 4).result, UtfResult::SourceExhausted);
    EXPECT_THAT(run(convertUtf16ToUtf32, {0xD800, 'a'}, 4, UtfMode::Lenient).units, ElementsAre(0xD800, 'a'));
}

TEST(Utf, WholeStringsStayTerminated) {
    std::array<Utf16, 3> wide;
    EXPECT_FALSE(utf8Toutf16("a\xC3\xA9z", wide.data(), wide.size()));
    EXPECT_THAT(wide, ElementsAre('a', 0xE9, 0));

    char narrow[4];
    EXPECT_TRUE(utf16Toutf8(wide.data(), narrow, 4));
    EXPECT_STREQ(narrow, "a\xC3\xA9");
    // One byte less leaves a single byte before the terminator, so the two-byte character is
    // dropped whole.
    EXPECT_FALSE(utf16Toutf8(wide.data(), narrow, 3));
    EXPECT_STREQ(narrow, "a");
}
