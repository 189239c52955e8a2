#pragma once

#include <atomic>
#include <cstdint>
#include <optional>

namespace net::core::detail {

/// The first IPv4 address that the system's resolver knows for `host`, in host order. The resolver may ask
/// silent servers for a minute, so this gives up after seven seconds, or when another thread sets
/// `isCancelled`.
std::optional<uint32_t> queryName(char const* host, std::atomic<bool> const* isCancelled);

} // namespace net::core::detail
