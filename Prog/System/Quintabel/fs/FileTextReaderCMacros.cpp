// How the preprocessing reader defines and expands macros.

#include "fs/FileTextReaderC.h"

#include <algorithm>
#include <array>
#include <cctype>

namespace fs {
namespace {

constexpr char tooLongMessage[] = "Preprocessed string is too long";

/// A line that still changes after so many passes holds a macro that expands to itself.
constexpr int maxPasses = 1000;
/// Each call that reads ahead for its '(' keeps a line on the stack.
constexpr int maxPendingCalls = 8;

bool isQuote(char character) {
    return character == '"' || character == '\'';
}

/// Counted from 1; 0 for a word that is no parameter.
char parameterNumber(std::span<std::string const> parameters, std::string_view word) {
    auto const found = std::ranges::find(parameters, word);
    return static_cast<char>(found == parameters.end() ? 0 : found - parameters.begin() + 1);
}

} // namespace

/// Collects a line or a macro's body. It remembers when something did not fit.
class FILE_TEXT_READER_C::LineBuilder {
public:
    void append(std::string_view text) {
        // The `>=` keeps one byte back for the terminator that `text` writes: with 3 bytes left, 2
        // more fit and 3 do not. Once a piece is refused, later ones are too, so the text has no
        // gap in its middle.
        _overflowed = _overflowed || text.size() >= lineCapacity - _length;
        if (!_overflowed) {
            _length += text.copy(_text + _length, text.size());
        }
    }

    void append(char character) { append({&character, 1}); }

    void appendArgumentReference(char number) {
        append(MacroList::argumentMark);
        append(number);
        // Moves the stop for `trimBlanks` behind the number: the ninth parameter's number is a
        // byte of 9, a tab, and trimming it would leave the mark alone.
        _referenceEnd = _length;
    }

    /// Stops at an argument reference, whose number may look like a blank.
    void trimBlanks() {
        while (_length > _referenceEnd && isBlank(_text[_length - 1])) {
            --_length;
        }
    }

    bool overflowed() const { return _overflowed; }
    size_t length() const { return _length; }

    char const* text() {
        _text[_length] = '\0';
        return _text;
    }

private:
    char _text[lineCapacity];
    size_t _length = 0;
    size_t _referenceEnd = 0;
    bool _overflowed = false;
};

bool FILE_TEXT_READER_C::ReadDefineBody(char const* name) {
    std::vector<std::string> parameters;
    // The '(' has to touch the name: `F(x)` takes a parameter, while `F (x)` takes none and has
    // the body `(x)`. An empty list gives a count of 0, not `objectLike`, so a call still needs
    // its parentheses.
    bool const isFunctionLike = *_cursor == '(';
    if (isFunctionLike && !_readParameters(parameters)) {
        return false;
    }
    LineBuilder body;
    for (skipBlanks(); !_atLineEnd();) {
        if (!_readBodyToken(body, parameters)) {
            return false;
        }
        if (body.overflowed()) {
            return fail(tooLongMessage);
        }
    }
    return _macros.Define(name, body.text(),
                          isFunctionLike ? static_cast<int>(parameters.size()) : MacroList::objectLike);
}

bool FILE_TEXT_READER_C::_readParameters(std::vector<std::string>& parameters) {
    ReadChar();
    // A ')' may follow the '(' at once, but after a comma another name has to come, so this test
    // for ')' counts only while the list is empty.
    while (!parameters.empty() || PeekChar() != ')') {
        char parameter[MacroList::nameCapacity];
        if (parameters.size() == maxMacroArguments) {
            return fail("Too many macro arguments");
        }
        if (!ReadKeyword(parameter, sizeof(parameter))) {
            return false;
        }
        parameters.emplace_back(parameter);
        if (PeekChar() == ')') {
            break;
        }
        if (PeekChar() != ',') {
            return fail(", or ) expected");
        }
        ReadChar();
    }
    ReadChar();
    return true;
}

bool FILE_TEXT_READER_C::_readBodyToken(LineBuilder& body, std::span<std::string const> parameters) {
    if (_cursor[0] == '\\' && _cursor[1] == '\0') {
        // A backslash at the line's end carries the body on to the next line. The base class reads
        // it, so a '#' at its start is part of the body and not a directive.
        return FILE_TEXT_READER::ReadLine(false) || fail("Unexpected end of macro");
    }
    if (isQuote(*_cursor)) {
        _copyLiteral(body);
    } else if (_cursor[0] == '#' && _cursor[1] == '#') {
        // `a ## b` is stored as `ab`: the blanks on both sides go and nothing takes their place,
        // so a later pass sees one word.
        body.trimBlanks();
        _cursor += 2;
        skipBlanks();
    } else if (*_cursor == '#') {
        ++_cursor;
        skipBlanks();
        std::string_view const word = takeWord();
        if (word.empty()) {
            return fail("E0005: Keyword expected");
        }
        // `#x` is stored as a reference between double quotes. `_expandCall` fills in the
        // argument's text, and later passes copy the literal without looking for macros in it.
        if (char const number = parameterNumber(parameters, word)) {
            body.append('"');
            body.appendArgumentReference(number);
            body.append('"');
        } else {
            body.append('#');
            body.append(word);
        }
    } else if (_atWord()) {
        std::string_view const word = takeWord();
        if (char const number = parameterNumber(parameters, word)) {
            body.appendArgumentReference(number);
        } else {
            body.append(word);
        }
    } else {
        body.append(*_cursor++);
    }
    return true;
}

// Each pass writes a new line and makes it the current one, until a pass replaces nothing. With A
// defined as B and B as 1, the passes give B, then 1, then 1 unchanged, which ends the loop. With
// A defined as A no pass is without a replacement, and the limit stops it.
bool FILE_TEXT_READER_C::ExpandMacros() {
    for (int pass = 0; pass < maxPasses; ++pass) {
        LineBuilder expanded;
        bool replaced = false;
        if (!_expandOnce(expanded, replaced)) {
            return false;
        }
        replaceLine(expanded.text());
        if (!replaced) {
            return true;
        }
        _rescannedBytes += expanded.length();
        if (_rescannedBytes > maxRescannedBytes) {
            return fail("Too many macros to expand");
        }
    }
    return fail(tooLongMessage);
}

bool FILE_TEXT_READER_C::_expandOnce(LineBuilder& out, bool& replaced) {
    while (!_atLineEnd() && !out.overflowed()) {
        if (isQuote(*_cursor)) {
            _copyLiteral(out);
            continue;
        }
        if (!_atWord()) {
            out.append(*_cursor++);
            continue;
        }
        // `Find` leaves the count alone for a word that is no macro, so such a word keeps -1 and
        // is copied as it stands.
        int argCount = MacroList::objectLike;
        std::string_view const word = takeWord();
        char const* const value = _macros.Find(word, &argCount);
        replaced = replaced || value;
        if (argCount < 0) {
            out.append(value ? value : word);
        } else if (!_expandCall(out, value, argCount)) {
            return false;
        }
    }
    return !out.overflowed() || fail(tooLongMessage);
}

// `value` is a copy, because the lines on the way to the '(' may redefine the macro.
bool FILE_TEXT_READER_C::_expandCall(LineBuilder& out, std::string const& value, int argCount) {
    std::array<std::string_view, maxMacroArguments> arguments;
    if (argCount > std::ssize(arguments)) {
        return fail("Too many macro arguments");
    }

    // The '(' may stand on a later line, and reading that line can expand macros that look for
    // their own '('. With 8 such calls pending, a further one does not read ahead.
    MultiLineScope const readAhead(*this, IsMultiLine() && _pendingCalls < maxPendingCalls);
    ++_pendingCalls;
    bool const isOpened = ExpectChar('(');
    --_pendingCalls;
    if (!isOpened) {
        return false;
    }
    for (int i = 0; i < argCount; ++i) {
        if ((i > 0 && !ExpectChar(',')) || !ReadMacroArgument(arguments[i])) {
            return false;
        }
    }
    // The arguments are views into the current line, so no other line may be read before they are
    // copied out. A surplus argument fails below: in `F(1,2)` with one parameter the cursor is on
    // the ','.
    SetMultiLine(false);
    if (!ExpectChar(')')) {
        return false;
    }

    for (size_t i = 0; i < value.size(); ++i) {
        // At the last character `value[i + 1]` is the string's terminator, which is no valid
        // number. With the arguments a and b, the bytes 1, 2, '+', 1, 1 give `b+a`. Macros in the
        // arguments are left to the next pass.
        bool const isReference =
            value[i] == MacroList::argumentMark && value[i + 1] >= 1 && value[i + 1] <= argCount;
        if (isReference) {
            out.append(arguments[value[++i] - 1]);
        } else {
            out.append(value[i]);
        }
    }
    return true;
}

bool FILE_TEXT_READER_C::ReadMacroArgument(std::string_view& argument) {
    skipBlanks();
    char const* const start = _cursor;
    // Only a ',' or ')' outside inner parentheses ends the argument: in `F((1,2),3)` the inner '('
    // raises the depth to 1, so the comma after 1 is passed over and the first argument is
    // `(1,2)`. An argument may be empty.
    for (int depth = 0; depth > 0 || (*_cursor != ',' && *_cursor != ')');) {
        if (*_cursor == '\0') {
            return fail("End of line found in macro expansion");
        }
        if (isQuote(*_cursor)) {
            _skipLiteral();
        } else {
            depth += (*_cursor == '(') - (*_cursor == ')');
            ++_cursor;
        }
    }
    argument = {start, _cursor};
    while (!argument.empty() && isBlank(argument.back())) {
        argument.remove_suffix(1);
    }
    return true;
}

bool FILE_TEXT_READER_C::_atLineEnd() const {
    return _cursor[0] == '\0' || (_cursor[0] == '/' && _cursor[1] == '/');
}

bool FILE_TEXT_READER_C::_atWord() const {
    // The ASCII test comes first because `std::isalpha` is undefined for negative `char` values.
    return *_cursor == '_' || (isascii(*_cursor) && std::isalpha(*_cursor));
}

bool FILE_TEXT_READER_C::_skipLiteral() {
    char const quote = *_cursor++;
    while (*_cursor != quote) {
        if (*_cursor == '\0') {
            return false;
        }
        // An escaped quote does not end the text. A backslash at the line's end moves by one only,
        // so the cursor stops on the terminator and not behind it.
        _cursor += _cursor[0] == '\\' && _cursor[1] != '\0' ? 2 : 1;
    }
    ++_cursor;
    return true;
}

void FILE_TEXT_READER_C::_copyLiteral(LineBuilder& out) {
    char const* const start = _cursor;
    if (!_skipLiteral()) {
        output(ovs::MSG_WARNING, "Unterminated string");
    }
    out.append({start, _cursor});
}

} // namespace fs
