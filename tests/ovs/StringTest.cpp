/*
 * Checks the shared text records behind Prop handles, then the bounded string functions. Equal
 * texts are recognised by equal c_str() pointers, and the number of records shows when one is
 * freed.
 */
#include "str/CString.h"
#include "str/Prop.h"

#include <gtest/gtest.h>

using str::Prop;
using str::PropManager;

TEST(Prop, EqualTextsShareARecordThatLivesAsLongAsItsHandles) {
    size_t const before = PropManager::size();
    {
        Prop first("walk");
        // The source string is gone after this line, so the record must own its text.
        Prop const second(std::string("walk").c_str());
        EXPECT_EQ(first.c_str(), second.c_str());
        first = Prop::nullString;
        EXPECT_STREQ(second.c_str(), "walk");

        Prop only("run");
        Prop const& alias = only;
        // If the old record were released before the new one is taken, this would free the text
        // being assigned.
        only = alias;
        EXPECT_STREQ(only.c_str(), "run");
        EXPECT_EQ(PropManager::size(), before + 2);
    }
    EXPECT_EQ(PropManager::size(), before);
    EXPECT_EQ(Prop(""), Prop::emptyString);
    EXPECT_NE(Prop::nullString, Prop::emptyString);
}

TEST(Prop, TellsTextsWithTheSameChecksumApart) {
    // These two words have the same CRC-32, so the key alone cannot tell them apart.
    Prop const first("plumless");
    Prop const second("buckeroo");
    ASSERT_EQ(first.key(), second.key());
    EXPECT_STREQ(second.c_str(), "buckeroo");
    EXPECT_NE(first, second);
}

TEST(CString, StaysInsideItsBuffers) {
    char buffer[4];
    EXPECT_EQ(str::snprintf(buffer, sizeof buffer, "%d", 123), 3);
    EXPECT_EQ(str::snprintf(buffer, sizeof buffer, "%d", 4567), -1);
    EXPECT_STREQ(buffer, "456");
    EXPECT_EQ(str::copyTo(buffer, std::end(buffer), "abcdef"), buffer + 3);
    EXPECT_STREQ(buffer, "abc");
    str::copyN(buffer, sizeof buffer, "uvwxyz", 2);
    EXPECT_STREQ(buffer, "uv");
    EXPECT_EQ(str::findChar(buffer, '\0'), nullptr);
}

TEST(CString, Compares) {
    EXPECT_EQ(str::compareI("Report", "report"), 0);
    EXPECT_EQ(str::compareI("A", "c"), -2);
    // Bytes compare as unsigned: 0xE9 is 233 and 'z' is 122. A signed char would reverse the
    // order.
    EXPECT_EQ(str::compare("\xE9", "z"), 1);
    EXPECT_EQ(str::compare("ab", "abc"), -1);
}
