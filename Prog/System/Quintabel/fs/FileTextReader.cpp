/*
 * Keeps one line of the stream in a fixed buffer and moves a cursor through it: ReadLine fills the
 * buffer, and the typed reads pass blanks with SkipSpaces, take their characters and leave the
 * cursor behind them. A new reader holds an empty line, so in single-line mode ReadLine has to
 * come before the first read. In multi-line mode SkipSpaces calls ReadLine itself, and as that is
 * virtual, a derived reader decides what the next line is. Failed reads report through `fail` or
 * `print`, and `output` counts the messages and puts the place in front.
 */
#include "fs/FileTextReader.h"

#include "fs/FileStreamMem.h"
#include "fs/System.h"
#include "fs/TextExpression.h"
#include "ovs/Concat.h"
#include "str/CString.h"

#include <algorithm>
#include <cctype>
#include <climits>
#include <cstdlib>
#include <cstring>

namespace fs {
namespace {

constexpr size_t messageCapacity = 256;
constexpr std::string_view defaultKeywordChars =
    "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

/// The partner of `opening` in a list of quote pairs, or 0.
char findClosingQuote(std::string_view quotePairs, char opening) {
    // Openings stand at even offsets, so `i + 1` stays in range only for a list of even length,
    // which _readQuoted checks first. At the end of a line `opening` is 0, which matches no entry.
    for (size_t i = 0; i < quotePairs.size(); i += 2) {
        if (quotePairs[i] == opening) {
            return quotePairs[i + 1];
        }
    }
    return '\0';
}

} // namespace

FILE_TEXT_READER::FILE_TEXT_READER(char const* name, FILE_STREAM* stream, ovs::OUTPUT* sink)
    : _stream(stream), _sink(sink) {
    SetSource(name, 0);
    for (char const character : defaultKeywordChars) {
        SetKeywordChar(character);
    }
}

FILE_TEXT_READER::~FILE_TEXT_READER() = default;

Closing<FILE_STREAM> FILE_TEXT_READER::openTextStream(char const* text, uint64_t size) {
    return Closing<FILE_STREAM>(System::exists() ? new (std::nothrow) FILE_STREAM_MEM_CONST(text, size)
                                                 : nullptr);
}

FILE_TEXT_READER* FILE_TEXT_READER::OpenMemory(char const* name, char const* text, uint64_t size,
                                               ovs::OUTPUT* sink) {
    Closing<FILE_STREAM> stream = openTextStream(text, size);
    // `release()` is evaluated only after the allocation has succeeded; until then `stream`
    // remains the owner.
    return stream ? new (std::nothrow) FILE_TEXT_READER(name, stream.release(), sink) : nullptr;
}

void FILE_TEXT_READER::output(int level, char const* text) {
    if (level == ovs::MSG_FATAL || level == ovs::MSG_ERROR) {
        ++_errorCount;
    } else if (level == ovs::MSG_WARNING) {
        ++_warningCount;
    }
    if (_sink) {
        // Room for a name of 255 characters, the "(" and the terminator: 257 bytes.
        char prefix[nameCapacity + 1];
        _sink->print(level, ovs::concatStrings(prefix, sizeof(prefix), _name, "("), _lineNumber, "): ", text);
    }
}

bool FILE_TEXT_READER::Close() {
    // The stream is given up before it is closed, so the destructor finds nothing left to close.
    // After ReleaseStream there is no stream, and the answer is true. The reader must come from
    // `new`, and no member may be touched after the deletion.
    bool const closed = !_stream || _stream.release()->Close();
    delete this;
    return closed;
}

bool FILE_TEXT_READER::ReadLine(bool skipEmpty) {
    // With multi-line mode left on, SkipSpaces below would call ReadLine again for an empty line,
    // and would take a comment line for content.
    MultiLineScope const singleLine(*this, false);
    do {
        _cursor = _line;
        if (!_stream || _stream->ReadString(_line, lineCapacity, '\n') == 0) {
            // Empties the line so that later reads find nothing instead of the last line's text.
            _line[0] = '\0';
            return false;
        }
        ++_lineNumber;
        // Cuts the line at its first CR or LF, so both kinds of line ending vanish and the cursor
        // can rely on a 0 at the end.
        _line[std::strcspn(_line, "\r\n")] = '\0';
    } while (skipEmpty && !SkipSpaces());
    return true;
}

void FILE_TEXT_READER::Rewind() {
    if (_stream) {
        _stream->Seek(0, FS_SEEK_SET);
    }
    _lineNumber = 0;
    replaceLine("");
}

bool FILE_TEXT_READER::SkipSpaces() {
    skipBlanks();
    if (*_cursor == '\0') {
        return _multiLine && ReadLine(true);
    }
    // The compared piece is cut to the token's length, or shorter at the end of the line. With the
    // token "//", a rest of "//x" counts as a comment and a lone "/" does not.
    std::string_view const token = _commentToken;
    return _multiLine || token.empty() || !str::equalsI({_cursor, strnlen(_cursor, token.size())}, token);
}

char FILE_TEXT_READER::ReadChar() {
    if (!SkipSpaces()) {
        fail("E0008: Character expected");
        return '\0';
    }
    return *_cursor++;
}

bool FILE_TEXT_READER::ExpectChar(char expected) {
    char message[messageCapacity];
    if (expected == '\0') {
        return !SkipSpaces() || fail(ovs::concatStrings(
                                    message, sizeof(message),
                                    "E0012: Unexpected characters in line: end of line expected: ", _cursor));
    }
    char const found = ReadChar();
    // A found 0 means that ReadChar has already reported the missing character, so no second
    // message follows. A wrong character stays consumed.
    if (found != expected && found != '\0') {
        str::snprintf(message, sizeof(message), "E0009: Unexpected character '%c'; '%c' expected", found,
                      expected);
        fail(message);
    }
    return found == expected;
}

bool FILE_TEXT_READER::ReadKeyword(char* buffer, int maxLength) {
    std::string_view const word = SkipSpaces() ? takeWord() : "";
    if (word.empty()) {
        return fail("E0005: Keyword expected");
    }
    // The terminator needs a place too: a buffer of 32 takes 31 characters. A word that is too
    // long has been consumed by then, and the buffer is left as it was.
    if (static_cast<int>(word.size()) >= maxLength) {
        print(ovs::MSG_ERROR, "E0006: Keyword is too long (max length: ", maxLength, ")");
        return false;
    }
    *std::ranges::copy(word, buffer).out = '\0';
    return true;
}

bool FILE_TEXT_READER::ExpectKeyword(char const* expected, int caseSensitive) {
    char found[256];
    if (!ReadKeyword(found, sizeof(found))) {
        return false;
    }
    if (caseSensitive == 1 ? std::strcmp(found, expected) != 0 : !str::equalsI(found, expected)) {
        print(ovs::MSG_ERROR, "E0007: Unexpected keyword '", found, "'; Expected keyword - ", expected);
        return false;
    }
    return true;
}

bool FILE_TEXT_READER::ReadString(char* buffer, unsigned maxLength, char const* quotePairs, int join) {
    return _readQuoted(buffer, maxLength, quotePairs, join == 1, false);
}

bool FILE_TEXT_READER::ReadCString(char* buffer, unsigned maxLength, char const* quotePairs, int join) {
    return _readQuoted(buffer, maxLength, quotePairs, join == 1, true);
}

bool FILE_TEXT_READER::_readQuoted(char* buffer, unsigned maxLength, char const* quotePairs, bool join,
                                   bool escapes) {
    if (!quotePairs || std::strlen(quotePairs) % 2 != 0 || maxLength == 0) {
        return false;
    }
    buffer[0] = '\0';
    char const opening = PeekChar();
    char const closing = findClosingQuote(quotePairs, opening);
    if (closing == '\0') {
        return fail("E0002: String expected");
    }

    unsigned length = 0;
    // Each round takes one quoted part and appends it to the same buffer. With joining, "ab" "cd"
    // gives abcd, while "ab" <cd> stops after ab because the opening differs. In multi-line mode
    // the next part may stand on a later line.
    do {
        for (++_cursor; *_cursor != closing;) {
            if (*_cursor == '\0') {
                return fail("E0003: String is not terminated");
            }
            // One byte is kept for the terminator, so a `maxLength` of 4 admits three characters.
            // The part read so far stays in the buffer, terminated.
            if (length + 1 == maxLength) {
                print(ovs::MSG_ERROR, "E0004: String is too long (max length: ", static_cast<int>(maxLength),
                      ")");
                return false;
            }
            // A backslash that ends the line is taken as a plain character; otherwise the cursor
            // would be moved past the terminator. An escaped quote is consumed here and so never
            // reaches the test for the closing one.
            bool const isEscape = escapes && _cursor[0] == '\\' && _cursor[1] != '\0';
            buffer[length++] = isEscape ? _takeEscape() : *_cursor++;
            buffer[length] = '\0';
        }
        ++_cursor;
    } while (join && PeekChar() == opening);
    return true;
}

char FILE_TEXT_READER::_takeEscape() {
    char const escaped = _cursor[1];
    _cursor += 2;
    switch (escaped) {
    case 'n':
        return '\n';
    case 't':
        return '\t';
    // The 0 goes into the buffer like any other character, so whoever treats the result as a C
    // string sees it end there.
    case '0':
        return '\0';
    case '"':
    case '\'':
    case '\\':
        return escaped;
    default:
        output(ovs::MSG_WARNING, "E0011: Undefined backslash sequence");
        return escaped;
    }
}

float FILE_TEXT_READER::ReadFloat() {
    SkipSpaces();
    char* end = nullptr;
    double const value = std::strtod(_cursor, &end);
    if (end == _cursor) {
        fail("E0011: Floating point value expected");
        return 0;
    }
    _cursor = end;
    return static_cast<float>(value);
}

int FILE_TEXT_READER::ReadInt() {
    long long value = 0;
    // strtoll saturates at the 64-bit limits, so even a number with too many digits ends up at
    // INT_MIN or INT_MAX.
    return _readInteger(false, value) ? static_cast<int>(std::clamp<long long>(value, INT_MIN, INT_MAX)) : 0;
}

unsigned FILE_TEXT_READER::ReadUInt() {
    long long value = 0;
    if (!_readInteger(true, value)) {
        return 0;
    }
    // As a 32-bit strtoul does it: a minus sign wraps, too large a magnitude saturates.
    constexpr long long largest = UINT_MAX;
    // For example, -1 gives 4294967295, and 4294967296 is held at that same value.
    return value > largest || value < -largest ? UINT_MAX : static_cast<unsigned>(value);
}

bool FILE_TEXT_READER::_readInteger(bool allowOctal, long long& value) {
    if (!SkipSpaces()) {
        return fail("E0010: Integer value expected");
    }
    int base = 10;
    char const* digits = _cursor;
    // Without a hexadecimal digit behind it, "0x" is read as the decimal 0 and the cursor stops at
    // the x.
    if (digits[0] == '0' && str::toLower(digits[1]) == 'x' && std::isxdigit(digits[2])) {
        base = 16;
        digits += 2;
    } else if (allowOctal && digits[0] == '0' && std::isdigit(digits[1])) {
        // The zero is skipped, so "017" parses "17" in base 8 and gives 15. In "08" no octal digit
        // is left, which ends in the error below.
        base = 8;
        digits += 1;
    }
    char* end = nullptr;
    value = std::strtoll(digits, &end, base);
    if (end == digits) {
        return fail("E0011: Integer value expected");
    }
    _cursor = end;
    return true;
}

bool FILE_TEXT_READER::ReadExpression(int* result) {
    // `*result` is written only on success, so a caller's default survives a failure.
    std::optional<int32_t> const value = TextExpression(*this).evaluate();
    if (value) {
        *result = *value;
    }
    return value.has_value();
}

void FILE_TEXT_READER::SetCommentToken(char const* token) {
    str::copy(_commentToken, token ? token : "");
}

void FILE_TEXT_READER::SetSource(char const* name, int line) {
    // Compares addresses, not text: a caller that passes GetName() back changes only the line
    // number, and the buffer is not copied onto itself.
    if (name != _name) {
        str::copy(_name, name ? name : "");
    }
    _lineNumber = line;
}

bool FILE_TEXT_READER::fail(char const* text, char const* detail) {
    print(ovs::MSG_ERROR, text, detail);
    return false;
}

void FILE_TEXT_READER::skipBlanks() {
    while (isBlank(*_cursor)) {
        ++_cursor;
    }
}

std::string_view FILE_TEXT_READER::takeWord() {
    char const* const start = _cursor;
    // Stops at the end of the line at the latest, because SetKeywordChar never admits the
    // character 0. The cast keeps characters above 127 from becoming negative indexes.
    while (_keywordChars[static_cast<unsigned char>(*_cursor)]) {
        ++_cursor;
    }
    return {start, _cursor};
}

void FILE_TEXT_READER::replaceLine(std::string_view text) {
    *std::ranges::copy(text, _line).out = '\0';
    _cursor = _line;
}

} // namespace fs
