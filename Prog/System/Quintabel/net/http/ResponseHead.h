#pragma once

#include "cstl/ByteReader.h"

#include <optional>

namespace net::http {

/// Collects the status line and header lines of an HTTP answer, however the stream is split. It never
/// allocates, and its views last as long as its buffer.
class ResponseHead {
public:
    static constexpr size_t maxHeaderLines = 200;

    enum class State { Incomplete, Complete, TooLarge };

    /// The head, with its closing blank line, must fit `buffer`, which stays the caller's and is not empty.
    explicit ResponseHead(std::span<char> buffer) : _buffer(buffer) {}

    /// Takes what belongs to the head, and answers the rest: the start of the body.
    cstl::Bytes consume(cstl::Bytes bytes);

    State state() const { return _state; }

    /// The rest is for a complete head.
    std::string_view statusLine() const;
    /// The three characters behind "HTTP/1.x "; empty when the line is too short.
    std::string_view statusCode() const;
    /// Whether the status is 200 or 206.
    bool isOk() const { return statusCode() == "200" || statusCode() == "206"; }
    /// Whether every header line has its colon, and a Content-Length, if there is one, can be read.
    bool isWellFormed() const;
    /// The value of the first header with this name, in any case, without the blanks around it.
    std::optional<std::string_view> find(std::string_view name) const;
    /// Nothing when the header is missing, or is anything but a decimal number of 32 bits.
    std::optional<uint32_t> contentLength() const;
    /// Whether the body is encoded for the transfer, and so isn't the plain bytes.
    bool isEncoded() const;

private:
    std::string_view _text() const { return {_buffer.data(), _size}; }

    std::span<char> _buffer;
    size_t _size = 0;
    State _state = State::Incomplete;
};

} // namespace net::http
