#pragma once

#include <cstdint>
#include <string>

namespace net::http {

/// Where a request goes. Its texts come from scripts, so they may be missing or unfit to send.
class Endpoint {
public:
    /// `path` has no leading slash.
    Endpoint(char const* host, uint32_t port, char const* path);

    /// The same server, with a slash and `name` added to the path.
    Endpoint below(char const* name) const;

    /// False when a text was null, or holds a control character, which could add lines to a request's head.
    bool isValid() const { return _isValid; }

    /// "host:port".
    std::string const& address() const { return _address; }
    std::string const& path() const { return _path; }

private:
    std::string _address;
    std::string _path;
    bool _isValid;
};

} // namespace net::http
