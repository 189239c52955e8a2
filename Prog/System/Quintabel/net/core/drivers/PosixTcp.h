#pragma once

#include "net/core/Driver.h"

// The TCP drivers. Their links carry a plain byte stream; see wrapForCapabilities for messages.
//
// `threaded`    true: data arrives on the thread "sock-read" and connections on "sock-listen".
//               false: the owner calls update() and, on a server's source, pollIncomingLinks().
// `linkCount`   how many connections there can be at once, at most 64
// `bufferSize`  the size of the system's socket buffers and of one read, at most 4 MiB; 0 for the defaults
//
// Connecting blocks until the peer has answered, and sending until the system has taken all bytes. A peer
// that doesn't answer, or takes no bytes, for five seconds counts as lost. Both factories give null on
// failure, which is logged.
namespace net::core::drivers {

/// A driver that connects by text or IPv4 address.
DriverPtr createPosixTcpClient(bool threaded, uint32_t linkCount, uint16_t defaultPort, uint32_t bufferSize,
                               bool noDelay, mem::PoolPtr const& pool);

/// A driver that emits the connections made to `port`, on any interface. For port 0 the system picks a free
/// one.
DriverPtr createPosixTcpServer(bool threaded, uint32_t linkCount, uint16_t port, uint32_t bufferSize,
                               bool noDelay, mem::PoolPtr const& pool);

} // namespace net::core::drivers
