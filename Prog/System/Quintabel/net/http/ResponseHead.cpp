#include "net/http/ResponseHead.h"

#include "str/CString.h"

#include <charconv>

namespace net::http {
namespace {

constexpr std::string_view headEnd = "\r\n\r\n";

/// Removes the first line from `text`, and answers it without its line end.
std::string_view takeLine(std::string_view& text) {
    std::string_view const line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    return line.substr(0, line.find('\r'));
}

std::string_view trimmed(std::string_view text) {
    constexpr char const* blanks = " \t";
    text.remove_prefix(std::min(text.find_first_not_of(blanks), text.size()));
    return text.substr(0, text.find_last_not_of(blanks) + 1);
}

} // namespace

cstl::Bytes ResponseHead::consume(cstl::Bytes bytes) {
    for (; _state == State::Incomplete && !bytes.empty(); bytes = bytes.subspan(1)) {
        _buffer[_size++] = static_cast<char>(bytes.front());
        if (_text().ends_with(headEnd)) {
            constexpr size_t otherLines = 2; // The status line and the blank one.
            auto const lines = static_cast<size_t>(std::ranges::count(_text(), '\n'));
            _state = lines <= maxHeaderLines + otherLines ? State::Complete : State::TooLarge;
        } else if (_size == _buffer.size()) {
            _state = State::TooLarge;
        }
    }
    return _state == State::Complete ? bytes : cstl::Bytes();
}

std::string_view ResponseHead::statusLine() const {
    std::string_view text = _text();
    return takeLine(text);
}

std::string_view ResponseHead::statusCode() const {
    constexpr size_t start = std::string_view("HTTP/1.1 ").size();
    constexpr size_t length = 3;
    std::string_view const line = statusLine();
    return line.size() >= start + length ? line.substr(start, length) : "";
}

bool ResponseHead::isWellFormed() const {
    std::string_view text = _text();
    for (takeLine(text); !text.empty();) {
        std::string_view const line = takeLine(text);
        if (!line.empty() && line.find(':') == line.npos) {
            return false;
        }
    }
    return !find("Content-Length") || contentLength();
}

std::optional<std::string_view> ResponseHead::find(std::string_view name) const {
    std::string_view text = _text();
    for (takeLine(text); !text.empty();) {
        std::string_view const line = takeLine(text);
        size_t const colon = line.find(':');
        if (colon != line.npos && str::equalsI(trimmed(line.substr(0, colon)), name)) {
            return trimmed(line.substr(colon + 1));
        }
    }
    return std::nullopt;
}

std::optional<uint32_t> ResponseHead::contentLength() const {
    std::string_view const value = find("Content-Length").value_or("");
    char const* const end = value.data() + value.size();
    uint32_t length = 0;
    auto const [stop, error] = std::from_chars(value.data(), end, length);
    return error == std::errc() && stop == end ? std::optional(length) : std::nullopt;
}

bool ResponseHead::isEncoded() const {
    constexpr std::string_view none = "identity";
    return !str::equalsI(find("Transfer-Encoding").value_or(none), none);
}

} // namespace net::http
