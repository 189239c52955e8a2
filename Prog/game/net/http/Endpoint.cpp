/*
 * Builds a request's address and path, and settles at construction whether they can be sent, so
 * that users need to ask only one flag.
 */
#include "game/net/http/Endpoint.h"

#include <algorithm>

namespace net::http {
namespace {

// Null fails before a view is made of it, which would be undefined; an empty text passes.
bool isFitToSend(char const* text) {
    constexpr char del = 0x7F;
    return text && std::ranges::none_of(std::string_view(text), [](char c) { return c < ' ' || c == del; });
}

std::string orEmpty(char const* text) {
    return text ? text : "";
}

} // namespace

Endpoint::Endpoint(char const* host, uint32_t port, char const* path)
    : _address(orEmpty(host) + ":" + std::to_string(port)),
      _path(orEmpty(path)),
      _isValid(isFitToSend(host) && isFitToSend(path)) {}

// An invalid endpoint stays invalid, whatever name is added.
Endpoint Endpoint::below(char const* name) const {
    Endpoint result = *this;
    result._path += "/" + orEmpty(name);
    result._isValid = _isValid && isFitToSend(name);
    return result;
}

} // namespace net::http
