#pragma once

#include <string>
#include <vector>

namespace ovs {

/// One line split into tokens: the command line, or the words of a console command.
///
/// Runs of separators make no empty tokens, and the separator ' ' stands for any white space. A token that
/// starts with a double quote runs on, across separators, to the next one, and keeps its quotes.
class TOKEN_LIST {
public:
    TOKEN_LIST() = default;
    explicit TOKEN_LIST(char const* text, char separator = ' ', char quote = '"');

    /// Makes the list empty and invalid.
    void init(char separator, char quote);
    void clear();

    /// Replaces the content; a null text leaves the list empty and invalid.
    void parse(char const* text, char separator = ' ', char quote = '"');

    bool isValid() const { return _valid; }
    int getCount() const { return static_cast<int>(_tokens.size()); }
    char getSeparator() const { return _separator; }
    /// Only remembered: grouping always uses the double quote.
    char getQuote() const { return _quote; }

    /// Whether `findToken` tells the cases apart; it doesn't by default.
    void setCaseSensitive(bool caseSensitive) { _caseSensitive = caseSensitive; }

    /// Null outside the range. With `unquoted`, a token's enclosing quotes are left out.
    char const* getToken(int index, bool unquoted = true) const;

    /// The index of the first equal token, or -1.
    int findToken(char const* text) const;

    /// The value of an option: the unquoted token after `name`, or null. `isLast` tells an option without a
    /// value from an absent one.
    char const* getTokenAfter(char const* name, int* index = nullptr, bool* isLast = nullptr) const;

private:
    struct Token {
        std::string text;
        std::string unquoted;
    };

    bool _isSeparator(char character) const;
    char const* _findTokenEnd(char const* start) const;

    std::vector<Token> _tokens;
    bool _valid = false;
    bool _caseSensitive = false;
    char _separator = ' ';
    char _quote = '"';
};

} // namespace ovs
