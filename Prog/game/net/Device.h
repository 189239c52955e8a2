#pragma once

#include <cstddef>

namespace net {

/// The name that the user has given the phone, in UTF-8, cut to the buffer and terminated. `size` is at least
/// 1. UI thread only.
void getDeviceName(char* buffer, size_t size);

/// This platform can't tell its address: false, with nothing written.
inline bool getLocalIP(char*, size_t) {
    return false;
}

} // namespace net
