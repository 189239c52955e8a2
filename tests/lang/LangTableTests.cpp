/*
 * Checks that a language table reads two binary formats, finds texts by name, number and wide id,
 * and stays empty after a refused file. The fixture writes bytes into a mounted folder and loads
 * them back. Input is either two hand-made byte strings or the builder's output. The damage test
 * pokes bytes of currentFile at fixed offsets, so a change to that layout must be carried over to
 * those offsets.
 */
#include "cstl/ByteReader.h"
#include "lang/LangTable.h"
#include "tests/lang/Wide.h"
#include "tests/support/damage/Damage.h"
#include "tests/support/files/MountedFolder.h"
#include "tools/builder/language/LanguageTable.h"

#include <gtest/gtest.h>

namespace {

using namespace std::string_literals;

// Both files are made by hand. Their key stream is 1, 2, 3..., and the id E8B7BE43 is the CRC-32 of "a".
std::string const cipherChunk = "CSVO\x10\0\0\0"
                                "\1\0\0\0"
                                "\1\0\0\0"s;

// clang-format off
std::string const currentFile = cipherChunk +
    "HSVO\x0C\0\0\0" "\2\0\3\0"
    "LSVO\x0E\0\0\0" "\x44\0\x4C\0\3\0" "??"                 // "EN"
    "DSVO\x0A\0\0\0" "\x2C\4\x08\0" "\x7C\0\x7C\0\6\0" "??"    // unscrambled second, and first
    "MSVO\x28\0\0\0" "\2\0\0\0" "\x0C\0\0\0"
        "\7\0\0\0" "\1\0\0\0" "\x38\0\0\0"                   // "xy", hidden by its second word
        "\x43\xBE\xB7\xE8" "\0\0\0\0" "\x34\0\0\0"s;

// The key runs on from text to text: 1 to 3 unscramble the name, 4 and 5 the first text (0x84 ^ 4
// = 0x80, the euro sign in Windows-1252), 6 and 7 the second (0x7E ^ 6 = 'x').
std::string const oldFile = cipherChunk +
    "HSVO\x0C\0\0\0" "\0\0\1\0"
    "LSVO\x0B\0\0\0" "\x44\x4C\3"
    "DSVO\0\0\0\0" "\2\0\0\0"
        "\x43\xBE\xB7\xE8" "\4\0" "\x84\5??"                 // the euro sign; the key stops at the terminator
        "\7\0\0\0" "\2\0" "\x7E\7"s;                         // "x"
// clang-format on

class LangTable : public testing::Test {
protected:
    bool load(std::string_view bytes, char const* path = "common.tbl") {
        // A table that is already loaded refuses another load, so a test that loads twice needs
        // this.
        table.unload();
        folder.write(path, bytes);
        return table.load(path);
    }

    support::MountedFolder folder;
    ovs::LANG_TABLE table{&ovs::LangCPUnicodeWE1252, nullptr};
};

TEST_F(LangTable, ReadsHandMadeFilesOfBothFormats) {
    ASSERT_TRUE(load(currentFile));
    EXPECT_EQ(wide(table.getName()), u"EN");
    EXPECT_EQ(wide(table.find("a")), u"Ы");
    EXPECT_EQ(table.findById(7), nullptr);
    EXPECT_FALSE(table.load("common.tbl"));

    ASSERT_TRUE(load(oldFile));
    EXPECT_EQ(wide(table.getName()), u"EN");
    EXPECT_EQ(wide(table.find("a")), u"€");
    EXPECT_EQ(wide(table.findById(7)), u"x");
    // Without a code page the old format is refused, as its texts are single bytes.
    EXPECT_FALSE(ovs::LANG_TABLE(nullptr, nullptr).load("common.tbl"));
}

TEST_F(LangTable, FindsWhatTheBuilderWrote) {
    builder::LanguageTable source("");
    for (int i = 0; i < 100; ++i) {
        source.add("id" + std::to_string(i), "é" + std::string(i, 'x'));
    }
    // These four bytes are 'k' and U+0416 in little-endian UTF-16, the same id that findWide()
    // gets below. The s suffix keeps the embedded zero.
    source.add("k\0\x16\4"s, "wide 😀");
    ASSERT_TRUE(load(cstl::asText(source.build()), "lang/French.tbl"));

    EXPECT_EQ(wide(table.getName()), u"French");
    for (int i = 0; i < 100; ++i) {
        ASSERT_EQ(wide(table.find(("id" + std::to_string(i)).c_str())), u"é" + std::u16string(i, 'x'));
    }
    utils::Utf16 const wideId[] = {'k', 0x0416, 0};
    EXPECT_EQ(wide(table.findWide(wideId)), u"wide 😀");

    // Room for three characters and the terminator, so "é" and nine x's are cut to E9 'x' 'x'.
    char text[4];
    table.getText(text, sizeof(text), "id9");
    EXPECT_STREQ(text, "\xE9xx");
    table.getText(text, sizeof(text), "unknown");
    EXPECT_STREQ(text, "");
}

TEST_F(LangTable, ADamagedFileLeavesAnEmptyTable) {
    // An unknown tag, wrong sizes, too many entries, and texts that are misaligned, outside and unterminated.
    std::pair<size_t, char> const changes[] = {{44, 'E'}, {4, 12},     {48, 100}, {72, 3},
                                               {76, 8},   {100, 0x35}, {101, 1},  {100, 0x66}};
    // Bytes 100 to 103 hold the second entry's text offset. 0x35 is odd, 0x134 lies past the
    // 104-byte file, and 0x66 leaves one last unit that is no terminator.
    for (auto const& [offset, value] : changes) {
        std::string file = currentFile;
        file[offset] = value;
        EXPECT_FALSE(load(file)) << offset;
        EXPECT_FALSE(table.getName() || table.find("a")) << offset;
    }

    auto const attempt = [&](std::vector<std::byte> const& bytes) {
        ovs::LANG_TABLE damaged(&ovs::LangCPUnicodeWE1252, nullptr);
        folder.write("damaged.tbl", bytes);
        // Comparing the texts makes a successful load walk both of them to their terminators.
        return damaged.load("damaged.tbl") && wide(damaged.getName()) + wide(damaged.find("a")) != u"";
    };
    // The table leaves the logging to its caller.
    support::expectSurvivesDamage(cstl::asBytes(currentFile), attempt, {.expectsLoggedRefusals = false});
    support::expectSurvivesDamage(cstl::asBytes(oldFile), attempt, {.expectsLoggedRefusals = false});
}

TEST_F(LangTable, RefusesAFileWhoseTextsAllOverlap) {
    constexpr uint32_t entryCount = 1000;
    builder::LanguageTable source("EN", {});
    source.addById(0, std::string(2 * entryCount, 'x'));
    for (uint32_t id = 1; id < entryCount; ++id) {
        source.addById(id, "");
    }
    std::vector<std::byte> file = source.build();
    ASSERT_TRUE(load(cstl::asText(file)));

    // The map ends the file. Copying its first entry over the others makes 1000 entries claim the
    // same 2000 characters, two million in all.
    std::byte* const entries = &file[file.size() - entryCount * ovs::langtable::mapEntrySize];
    for (uint32_t id = 1; id < entryCount; ++id) {
        std::memcpy(entries + id * ovs::langtable::mapEntrySize, entries, ovs::langtable::mapEntrySize);
    }
    EXPECT_FALSE(load(cstl::asText(file)));
}

} // namespace
