#pragma once

#include "fs/FileStream.h"
#include "ovs/Output.h"

#include <bitset>
#include <string_view>

namespace fs {

/// Reads a text line by line and takes typed values off the current line. It never allocates.
///
/// A failed read reports a numbered error and answers false or 0. The reader is itself an output: whatever is
/// reported to it, also by its owner, is counted and reaches the sink behind "name(line): ".
/// One thread at a time may use it.
class FILE_TEXT_READER : public ovs::OUTPUT {
public:
    /// With the terminator. A longer line arrives in pieces, each counted as a line.
    static constexpr size_t lineCapacity = 16384;
    static constexpr size_t nameCapacity = 256;

    /// Owns `stream`. The sink must outlive the reader.
    FILE_TEXT_READER(char const* name, FILE_STREAM* stream, ovs::OUTPUT* sink);
    ~FILE_TEXT_READER() override;

    /// A reader of `text`, which is not copied; a size of 0 measures it. Null while `System` does not exist.
    static FILE_TEXT_READER* OpenMemory(char const* name, char const* text, uint64_t size, ovs::OUTPUT* sink);

    void output(int level, char const* text) override;
    /// Closes the stream and destroys the reader.
    virtual bool Close();
    /// Moves to the next line, or to the next one that holds more than blanks and a comment. False at the
    /// end.
    virtual bool ReadLine(bool skipEmpty);
    void Rewind();

    /// True when something other than a comment follows. All the reads below begin with this.
    bool SkipSpaces();
    /// 0 when nothing follows.
    char PeekChar() { return SkipSpaces() ? *_cursor : '\0'; }
    char ReadChar();
    /// 0 expects the end of the line.
    bool ExpectChar(char expected);

    /// `maxLength` is the size of the buffer.
    bool ReadKeyword(char* buffer, int maxLength);
    /// Case counts only when `caseSensitive` is 1.
    bool ExpectKeyword(char const* expected, int caseSensitive);

    /// `quotePairs` lists opening and closing characters, as in "\"\"<>". With a `join` of 1, adjacent
    /// strings that open alike become one.
    bool ReadString(char* buffer, unsigned maxLength, char const* quotePairs, int join);
    /// The same, with the escapes \" \' \\ \n \t and \0.
    bool ReadCString(char* buffer, unsigned maxLength, char const* quotePairs, int join);

    float ReadFloat();
    /// Hexadecimal after "0x", otherwise decimal, even with a leading zero.
    int ReadInt();
    /// The same, except that a leading zero means octal.
    unsigned ReadUInt();
    /// Evaluates + - * / over numbers, character constants and parentheses. Operators of equal strength group
    /// from the right, which stored files rely on: 8-2-1 is 7.
    bool ReadExpression(int* result);

    /// Keywords consist of letters, digits and what is added here.
    void SetKeywordChar(unsigned char character) { _keywordChars[character] = character != 0; }
    /// What starts a comment, in any case; null for nothing.
    void SetCommentToken(char const* token);
    /// In multi-line mode a read that finds its line used up goes on with the next, and a comment behind
    /// other text is not recognised.
    void SetMultiLine(bool multiLine) { _multiLine = multiLine; }
    /// Changes the place that messages name.
    void SetSource(char const* name, int line);

    char const* GetLine() const { return _line; }
    /// The rest of the current line.
    char const* GetCursor() const { return _cursor; }
    /// `position` must lie inside the current line.
    void SetCursor(char const* position) { _cursor = position; }
    char const* GetName() const { return _name; }
    int GetLineNumber() const { return _lineNumber; }
    bool IsMultiLine() const { return _multiLine; }
    int GetErrorCount() const { return _errorCount; }
    int GetWarningCount() const { return _warningCount; }

    FILE_STREAM* GetStream() const { return _stream.get(); }
    /// Passes the stream to the caller. The reader is at its end from then on.
    FILE_STREAM* ReleaseStream() { return _stream.release(); }

protected:
    /// Sets the multi-line mode until the end of the scope.
    class [[nodiscard]] MultiLineScope {
    public:
        MultiLineScope(FILE_TEXT_READER& reader, bool multiLine)
            : _reader(reader), _previous(reader._multiLine) {
            reader._multiLine = multiLine;
        }
        MultiLineScope(MultiLineScope const&) = delete;
        ~MultiLineScope() { _reader._multiLine = _previous; }

    private:
        FILE_TEXT_READER& _reader;
        bool _previous;
    };

    /// A stream for the `OpenMemory` factories; null while `System` does not exist.
    static Closing<FILE_STREAM> openTextStream(char const* text, uint64_t size);
    static bool isBlank(char character) {
        return character == ' ' || (character >= '\t' && character <= '\r');
    }

    /// Reports an error, and answers false.
    bool fail(char const* text, char const* detail = nullptr);
    /// Moves over blanks alone: never to another line, and blind to comments.
    void skipBlanks();
    /// Consumes the keyword characters at the cursor; there may be none.
    std::string_view takeWord();
    /// Replaces the current line, which `text` must fit, and starts at its beginning.
    void replaceLine(std::string_view text);

    Closing<FILE_STREAM> _stream;
    char const* _cursor = _line;

private:
    bool _readQuoted(char* buffer, unsigned maxLength, char const* quotePairs, bool join, bool escapes);
    char _takeEscape();
    bool _readInteger(bool allowOctal, long long& value);

    char _line[lineCapacity] = {};
    char _name[nameCapacity] = {};
    char _commentToken[32] = {};
    std::bitset<256> _keywordChars;
    ovs::OUTPUT* _sink;
    int _lineNumber = 0;
    int _errorCount = 0;
    int _warningCount = 0;
    bool _multiLine = false;
};

} // namespace fs
