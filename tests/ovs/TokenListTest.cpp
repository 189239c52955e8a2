/*
 * Splits texts into tokens and looks options up by name. The list keeps the quotes of a token, and
 * getToken() strips them unless told otherwise.
 */
#include "ovs/TokenList.h"

#include <gtest/gtest.h>

using ovs::TOKEN_LIST;
using Texts = std::vector<std::string>;

TEST(TokenList, SplitsAtSeparatorsOutsideQuotes) {
    // Quotes hold a token together only if they open it, and are stripped only if they also close
    // it. Separators in a row give no empty token, but "" does.
    std::tuple<char const*, char, Texts> const cases[] = {
        {"run\t-w  \"a b\" ", ' ', {"run", "-w", "a b"}},
        {"a\"b c\"", ' ', {"a\"b", "c\""}},
        {"\"a b\"c \"\" \"open end", ' ', {"\"a b\"c", "", "\"open end"}},
        {",a b,,c", ',', {"a b", "c"}},
        {nullptr, ' ', {}},
    };
    for (auto const& [text, separator, expected] : cases) {
        TOKEN_LIST const list(text, separator);
        Texts tokens;
        for (int index = 0; list.getToken(index); ++index) {
            tokens.push_back(list.getToken(index));
        }
        EXPECT_EQ(tokens, expected);
        EXPECT_EQ(list.isValid(), text != nullptr);
    }
}

TEST(TokenList, FindsOptionsAndTheirValues) {
    TOKEN_LIST list("game -Map \"my map\" -dev");
    int index = 0;
    bool isLast = true;
    EXPECT_STREQ(list.getTokenAfter("-map", &index, &isLast), "my map");
    EXPECT_STREQ(list.getToken(index, false), "\"my map\"");
    EXPECT_FALSE(isLast);
    // Nothing follows "-dev", so there is no value, yet isLast is still set.
    EXPECT_EQ(list.getTokenAfter("-dev", &index, &isLast), nullptr);
    EXPECT_TRUE(isLast);
    EXPECT_EQ(list.getTokenAfter("-absent"), nullptr);

    list.setCaseSensitive(true);
    EXPECT_EQ(list.findToken("-map"), -1);
    EXPECT_EQ(list.findToken("-Map"), 1);
}
