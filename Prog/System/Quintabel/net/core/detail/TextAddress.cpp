/*
 * Splits a text at its first colon, with the default port when there is none.
 */
#include "net/core/detail/TextAddress.h"

#include <cstdlib>
#include <cstring>

namespace net::core::detail {

TextAddress::TextAddress(char const* text, uint16_t defaultPort) {
    if (!text || std::strlen(text) > maxLength) {
        return;
    }
    size_t const hostLength = std::strcspn(text, ":");
    std::memcpy(_host, text, hostLength);
    _hasHost = true;

    // "host:80x" gives 80; "host:" gives 0, which counts as no port.
    long const port = text[hostLength] == ':' ? std::strtol(text + hostLength + 1, nullptr, 10) : defaultPort;
    if (port > 0 && port <= UINT16_MAX) {
        _port = static_cast<uint16_t>(port);
    }
}

} // namespace net::core::detail
