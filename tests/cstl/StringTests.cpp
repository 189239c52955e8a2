/*
 * Pins what callers can observe of the growable string, the fixed-size string and the name-keyed
 * map: the text, but also capacity, truncation and the hash value.
 */
#include "cstl/HashMap.h"
#include "cstl/StringDC.h"

#include <gtest/gtest.h>

namespace {

using String = cstl::StringDC<char>;

TEST(StringDC, GrowsInStepsOfSixteenAndReusesItsBuffer) {
    std::string const text(40, 'x');
    String string;
    // One string goes through these steps in turn: 15 characters and a terminator fit 16, 16 need
    // 32, and shrinking to 3 keeps the 32.
    for (auto [length, capacity] : {std::pair(0u, 16u), {15u, 16u}, {16u, 32u}, {3u, 32u}}) {
        string.assign(text.data(), length);
        EXPECT_EQ(string.capacity(), capacity);
        EXPECT_EQ(string.view(), text.substr(0, length));
    }
    string.allocate(64);
    EXPECT_EQ(string.capacity(), 80u);
    string.assign(nullptr, 5);
    EXPECT_TRUE(!string.data() && string.capacity() == 0 && string == "");
}

TEST(StringDC, CopiesZerosButNotPastThemFromAnotherString) {
    unsigned short const units[] = {0x416, 0, 'b'};
    cstl::StringDC<unsigned short> const string(units, 3);
    EXPECT_TRUE(string.data()[2] == 'b' && string.data()[3] == 0);
    // Copying measures the source up to its first zero, so one of the three units survives.
    auto const copy = string;
    EXPECT_NE(copy.data(), string.data());
    EXPECT_EQ(copy.length(), 1u);
}

TEST(StringDC, TakesPartOfItself) {
    String string = "abcdef";
    // The source lies inside the buffer being assigned, so it must stay intact until it has been
    // copied.
    string = string.c_str() + 2;
    EXPECT_EQ(string.view(), "cdef");
}

TEST(StringDC, ComparesByItsTextWhereverThatCameFrom) {
    String const view(std::string_view("abcdef").substr(0, 3));
    String moved;
    moved = String("abc");
    EXPECT_TRUE(view == moved && view != String("ab"));
}

TEST(StringDC, BecomesEmptyWhenItCannotAllocate) {
    // Adding a terminator to the second length wraps it to zero.
    for (size_t length : {size_t{0xFFFFFFF0}, ~size_t{0}}) {
        String string = "text";
        EXPECT_FALSE(string.assign("other", length));
        EXPECT_TRUE(string.empty() && string.capacity() == 0);
    }
}

TEST(StringF, CutsTextAndZeroesTheRest) {
    cstl::StringF<6> string = "abc";
    // Six places hold five characters and the terminator.
    EXPECT_FALSE(string.append("defg"));
    EXPECT_EQ(string.view(), "abcde");
    EXPECT_TRUE(string.assign(string.c_str() + 3));
    // Moving "de" forward would leave its old copy behind if the rest were not zeroed.
    EXPECT_EQ(std::string_view(string.c_str(), 6), std::string_view("de\0\0\0\0", 6));
}

TEST(HashMap, KeysNamesByTheirFirst63Characters) {
    std::string const prefix(63, 'n');
    cstl::HashMap<cstl::StrKey, int> map = {{"Name", 1}, {"name", 2}, {(prefix + "a").c_str(), 3}};
    EXPECT_EQ(map.at("name"), 2);
    EXPECT_EQ(map.at((prefix + "b").c_str()), 3);
    EXPECT_EQ(cstl::Hasher<cstl::StrKey>()("ab"), 2 * 4 * 97 + 4 * 98u);
}

} // namespace
