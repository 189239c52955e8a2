#pragma once

#include "net/core/PacketChain.h"
#include "net/core/ext/Interfaces.h"

#include <atomic>
#include <optional>
#include <sys/uio.h>

// The socket calls, for IPv4. Addresses and ports are in host order. A failing call is logged with its errno
// unless its comment says otherwise; interrupted calls are repeated, and none raises SIGPIPE.
namespace net::core::socketApi {

inline constexpr char const* logChannel = "net::core::socketApi-posix";

inline constexpr int invalidSocket = -1;
using ext::noAddress;

struct Endpoint {
    uint32_t address = noAddress;
    uint16_t port = 0xFFFF;

    bool operator==(Endpoint const&) const = default;
};

/// A packet's parts in the form that the system gathers them from.
class GatherList {
public:
    static constexpr size_t capacity = 64;

    /// Logs a chain that has too many parts.
    explicit GatherList(PacketChain const& packet);

    bool ok() const { return _count <= capacity; }
    std::span<iovec const> parts() const { return {_parts, ok() ? _count : 0}; }

private:
    iovec _parts[capacity];
    size_t _count = 0;
};

/// Both give `invalidSocket` on failure. That no connection is waiting is not logged.
int socket(int domain, int type, int protocol);
int accept(int listener);

bool socketclose(int descriptor);

/// These end a connection, in both directions or for sending, and wake whoever is blocked there. The
/// descriptor stays valid, and what has come can still be read.
void shutdown(int descriptor);
void endSending(int descriptor);

bool setNonBlocking(int descriptor, bool isOn);
bool setBroadcast(int descriptor);
bool setNoDelay(int descriptor);
bool setReceiveBuffer(int descriptor, uint32_t size);
bool setSendBuffer(int descriptor, uint32_t size);

/// Binds on all interfaces.
bool bind(int descriptor, uint16_t port);

/// A `maxQueue` of 0 stands for 16.
bool listen(int descriptor, int maxQueue);

/// A peer that keeps us waiting for so long counts as lost. The caller may be drawing the frames.
inline constexpr uint32_t stallLimitMs = 5000;

/// Waits for the peer until another thread sets `isCancelled`, or for `limitMs`. The socket is a blocking one
/// afterwards.
bool connect(int descriptor, Endpoint peer, std::atomic<bool> const* isCancelled = nullptr,
             uint32_t limitMs = stallLimitMs);

/// Blocks until the socket has taken every byte, even if it is a non-blocking one. It fails once the peer has
/// taken nothing for `stallLimitMs`.
bool send(int descriptor, std::span<iovec const> parts);

/// Whether a short message would not block.
bool isWritable(int descriptor);

/// Sends one datagram. Logs nothing and leaves errno set.
bool sendTo(int descriptor, std::span<iovec const> parts, Endpoint peer);

/// Sends one datagram to the broadcast address.
bool broadcast(int descriptor, std::span<iovec const> parts, uint16_t port);

/// 255.255.255.255, unless a test has confined broadcasts to the loopback network.
uint32_t broadcastAddress();
void setBroadcastAddress(uint32_t address);

/// The number of bytes read without blocking, so 0 when none are waiting; nothing once the connection has
/// ended. Then errno is 0 if the peer has closed it in order.
std::optional<size_t> receive(int descriptor, std::span<std::byte> buffer);

/// The full size of the next datagram, which may exceed what `buffer` took of it; nothing when none is
/// waiting. Never blocks and logs nothing.
std::optional<size_t> receiveFrom(int descriptor, std::span<std::byte> buffer, Endpoint& sender);

/// Both write "address:port" and give its length; -1, with nothing written or logged, unless all of it fits.
int peerName(int descriptor, char* text, size_t size);
int formatEndpoint(Endpoint endpoint, char* text, size_t size);

/// Writes the dotted form; false unless all of it fits.
bool formatAddress(uint32_t address, char* text, size_t size);

/// Our end of the socket; all ones on failure.
Endpoint localAddress(int descriptor);

/// The first address of a dotted address or host name. Waits for the name servers until another thread sets
/// `isCancelled`, or for a few seconds. Logs nothing.
std::optional<uint32_t> lookUp(char const* host, std::atomic<bool> const* isCancelled = nullptr);

inline uint32_t resolve(char const* host, std::atomic<bool> const* isCancelled = nullptr) {
    return lookUp(host, isCancelled).value_or(noAddress);
}

} // namespace net::core::socketApi
