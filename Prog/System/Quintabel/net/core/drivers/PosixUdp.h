#pragma once

#include "net/core/Driver.h"

namespace net::core::drivers {

/// A longer datagram is dropped by whoever receives it.
inline constexpr size_t maxDatagramSize = 8192;

/// One UDP socket on `localPort` (0 lets the system pick), with a link for each remote address and port.
///
/// A datagram from a sender without an open link is offered as an incoming link and is its first packet. A
/// threaded driver receives on the thread "sock-read", any other in update(). Null on failure, which is
/// logged.
DriverPtr createPosixUdp(bool threaded, uint32_t linkCount, uint16_t localPort, uint16_t defaultRemotePort,
                         mem::PoolPtr const& pool);

} // namespace net::core::drivers
