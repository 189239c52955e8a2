/*
 * Splits a line into tokens and answers questions about them by index or by name. `parse` skips
 * separators, lets `_findTokenEnd` measure each token and stores it twice, as written and without
 * enclosing quotes. Lookups compare the text as written, while values are handed out unquoted by
 * default. Returned pointers lead into the list and hold until it is cleared, parsed again or
 * destroyed.
 */
#include "ovs/TokenList.h"

#include "str/CString.h"

#include <cctype>
#include <cstring>

namespace ovs {
namespace {

std::string_view withoutQuotes(std::string_view token) {
    // The size test keeps a lone quote from counting as both ends. A token such as "a"b keeps its
    // quotes, as it doesn't end with one.
    bool const quoted = token.size() >= 2 && token.front() == '"' && token.back() == '"';
    return quoted ? token.substr(1, token.size() - 2) : token;
}

} // namespace

TOKEN_LIST::TOKEN_LIST(char const* text, char separator, char quote) {
    parse(text, separator, quote);
}

void TOKEN_LIST::init(char separator, char quote) {
    // The choice of case sensitivity survives this.
    clear();
    _separator = separator;
    _quote = quote;
}

void TOKEN_LIST::clear() {
    _tokens = std::vector<Token>();
    _valid = false;
}

void TOKEN_LIST::parse(char const* text, char separator, char quote) {
    // The old tokens outlive the split, because `text` may be one of them.
    std::vector<Token> const previous = std::move(_tokens);
    init(separator, quote);
    if (!text) {
        return;
    }
    while (*text) {
        if (_isSeparator(*text)) {
            ++text;
            continue;
        }
        // The token is never empty, since `text` is not at a separator, so the loop always
        // advances.
        std::string_view const token(text, _findTokenEnd(text));
        _tokens.push_back({std::string(token), std::string(withoutQuotes(token))});
        text += token.size();
    }
    // A text that is empty or all separators is valid too, with no tokens.
    _valid = true;
}

char const* TOKEN_LIST::getToken(int index, bool unquoted) const {
    if (index < 0 || index >= getCount()) {
        return nullptr;
    }
    Token const& token = _tokens[index];
    return (unquoted ? token.unquoted : token.text).c_str();
}

int TOKEN_LIST::findToken(char const* text) const {
    for (int index = 0; text && index < getCount(); ++index) {
        // Quotes count here, so a quoted token isn't found by its bare name.
        std::string const& token = _tokens[index].text;
        if (_caseSensitive ? token == text : str::equalsI(token, text)) {
            return index;
        }
    }
    return -1;
}

char const* TOKEN_LIST::getTokenAfter(char const* name, int* index, bool* isLast) const {
    int const found = findToken(name);
    // When the name is the last token, `getToken` answers null for the index past the end; `index`
    // then keeps its old value.
    char const* value = found >= 0 ? getToken(found + 1) : nullptr;
    if (isLast) {
        *isLast = found >= 0 && !value;
    }
    if (index && value) {
        *index = found + 1;
    }
    return value;
}

bool TOKEN_LIST::_isSeparator(char character) const {
    // The cast is needed because `isspace` is undefined for negative characters.
    return _separator == ' ' ? std::isspace(static_cast<unsigned char>(character)) != 0
                             : character == _separator;
}

char const* TOKEN_LIST::_findTokenEnd(char const* start) const {
    // An unclosed quote runs to the end of the text. After a closing one the token goes on to the
    // next separator, so "a b"c stays one token. A quote inside a token groups nothing.
    char const* end = *start == '"' ? strchrnul(start + 1, '"') : start;
    while (*end && !_isSeparator(*end)) {
        ++end;
    }
    return end;
}

} // namespace ovs
