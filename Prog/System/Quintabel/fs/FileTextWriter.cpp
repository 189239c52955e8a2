/*
 * Turns text into bytes for a stream that the writer owns, either with its line ends changed or
 * with C escapes. Both factories hand their stream to `wrap`, and both kinds of text go out
 * through `_put`, where a short write becomes a false answer that stops the rest. A writer has to
 * come from `new`, because `Close` deletes it.
 */
#include "fs/FileTextWriter.h"

#include "fs/FileStreamMem.h"
#include "fs/System.h"

namespace fs {
namespace {

/// The characters that need a backslash, and what follows it for each.
constexpr std::string_view specialChars = "\a\b\t\n\v\f\r\"'\\";
// The two strings pair up by position: a line feed is at index 3 above and gets the 'n' at index 3
// here.
constexpr std::string_view escapeLetters = "abtnvfr\"'\\";

FILE_TEXT_WRITER* wrap(Closing<FILE_STREAM> stream, ovs::OUTPUT* sink) {
    // When `new` yields null its arguments are not evaluated, so `release` does not run and
    // `stream` still owns the stream.
    return stream ? new (std::nothrow) FILE_TEXT_WRITER(stream.release(), sink) : nullptr;
}

} // namespace

FILE_TEXT_WRITER* FILE_TEXT_WRITER::OpenFile(char const* path, int share, ovs::OUTPUT* sink,
                                             unsigned disposition) {
    return wrap(Closing<FILE_STREAM>(System::OpenFile(path, OPEN_FILE_WRITE, share, disposition)), sink);
}

FILE_TEXT_WRITER* FILE_TEXT_WRITER::OpenMemory(char const*, unsigned blockSize, ovs::OUTPUT* sink) {
    if (!System::exists() || blockSize == 0) {
        return nullptr;
    }
    return wrap(Closing<FILE_STREAM>(new (std::nothrow) FILE_STREAM_MEM_WRITE(blockSize)), sink);
}

void FILE_TEXT_WRITER::output(int level, char const* text) {
    if (_sink) {
        _sink->print(level, text);
    }
}

bool FILE_TEXT_WRITER::Close() {
    // The stream is released first, so that deleting the writer does not close it again.
    bool const closed = _stream.release()->Close();
    delete this;
    return closed;
}

bool FILE_TEXT_WRITER::Write(char const* text) {
    if (!text) {
        return false;
    }
    std::string_view rest = text;
    for (size_t end = 0; (end = rest.find('\n')) != rest.npos; rest.remove_prefix(end + 1)) {
        if (!_put(rest.substr(0, end)) || !_put("\r\n")) {
            return false;
        }
    }
    return _put(rest);
}

bool FILE_TEXT_WRITER::WriteQuotedString(char const* text, int mode) {
    std::string_view const quote = mode == 1 ? "\"" : "";
    if (!text || !_put(quote)) {
        return false;
    }
    std::string_view rest = text;
    for (size_t end = 0; (end = rest.find_first_of(specialChars)) != rest.npos; rest.remove_prefix(end + 1)) {
        char const escape[] = {'\\', escapeLetters[specialChars.find(rest[end])]};
        if (!_put(rest.substr(0, end)) || !_put({escape, sizeof(escape)})) {
            return false;
        }
    }
    return _put(rest) && _put(quote);
}

bool FILE_TEXT_WRITER::_put(std::string_view bytes) {
    return bytes.empty() || _stream->Write(bytes.data(), bytes.size()) == bytes.size();
}

} // namespace fs
