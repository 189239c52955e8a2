#pragma once

#include <cstddef>
#include <cstdint>

namespace net::core::detail {

/// "host" or "host:port", taken apart.
class TextAddress {
public:
    static constexpr size_t maxLength = 1023;

    TextAddress(char const* text, uint16_t defaultPort);

    /// False for a null text and for one that is too long.
    bool hasHost() const { return _hasHost; }

    /// False without a host, and for a port outside 1 to 65535.
    bool hasPort() const { return _port != 0; }

    char const* host() const { return _host; }
    uint16_t port() const { return _port; }

private:
    char _host[maxLength + 1] = {};
    bool _hasHost = false;
    uint16_t _port = 0;
};

} // namespace net::core::detail
