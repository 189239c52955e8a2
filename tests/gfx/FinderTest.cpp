/*
 * Builds a name index as a file image, loads it back through the data manager and looks names up
 * in it. An entry gives a name and a range of items, and lookups join the ranges of the entries
 * that match, exactly or by prefix. describeFinder supplies the same index to both tests, the
 * second of which spoils one entry before writing.
 */
#include "tools/builder/gfx/Finder.h"
#include "datamng/LoadFile.h"
#include "tests/support/data/DataFolder.h"

#include <gtest/gtest.h>

using gfx::tools::NameFinder;

namespace {

/// Its items are the letters a to g.
NameFinder<char>& describeFinder(builder::Image& image) {
    auto& finder = image.add<NameFinder<char>>();
    char* letter = image.addString("abcdefg");
    // The slots point at successive letters of one string inside the image.
    for (auto& slot : image.makeArray(finder.items, 7)) {
        image.link(slot, letter++);
    }
    // The three arm entries give bcd together, from an empty range, b and c, and d. With a count
    // of 0 or -1 an entry has no items, so its first may even be 99 without the load being
    // refused.
    std::tuple<char const*, uint32_t, int32_t> const entries[] = {
        {"", 0, 1},       {"arm", 99, 0},  {"arm", 1, 2}, {"arm", 3, 1},
        {"armour", 4, 1}, {"none", 0, -1}, {"zip", 5, 1}, {"\xD0\xAF", 6, 1},
    };
    auto entry = image.makeArray(finder.entries, std::size(entries)).begin();
    for (auto const& [name, first, count] : entries) {
        image.setText(entry->name, name);
        entry->first = first;
        entry++->count = count;
    }
    return finder;
}

std::string lettersOf(NameFinder<char>::Iterator const& range) {
    std::string letters;
    for (char const* letter : range) {
        letters += *letter;
    }
    return letters;
}

TEST(Finder, FindsByNameAndByPrefix) {
    support::DataFolder data;
    builder::Image image;
    describeFinder(image);
    data.writeImage("/finder", image);
    auto const finder = datamng::loadFile<NameFinder<char>>("/finder");
    ASSERT_TRUE(finder.get());

    std::tuple<char const*, char const*, char const*> const cases[] = {
        {"arm", "bcd", "bcde"}, {"ar", "", "bcde"}, {"", "a", "abcdefg"}, {"ARM", "", ""},
        {"b", "", ""},          {"none", "", ""},   {"zip", "f", "f"},    {"zips", "", ""},
        {"\xD0\xAF", "g", "g"}, {nullptr, "", ""},
    };
    for (auto const& [key, named, prefixed] : cases) {
        EXPECT_EQ(lettersOf(finder->find(key)), named) << key;
        EXPECT_EQ(lettersOf(finder->findPrefixRange(key)), prefixed) << key;
    }
}

TEST(Finder, IsRefusedWithAnEntryBeyondItsItems) {
    support::DataFolder data;
    builder::Image image;
    NameFinder<char>& finder = describeFinder(image);
    // The last entry starts at item 6, so a count of 2 reaches past the seventh and last item.
    finder.entries.back().count = 2;
    data.writeImage("/overlong", image);

    EXPECT_TRUE(datamng::loadFile<NameFinder<char>>("/overlong").isNull());
}

} // namespace
