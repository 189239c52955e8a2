#include "net/core/socketApi.h"

#include "net/core/detail/NameQuery.h"
#include "ovs/Log.h"

#include <arpa/inet.h>
#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/ioctl.h>
#include <unistd.h>

namespace net::core::socketApi {
namespace {

constexpr int defaultListenQueue = 16;

std::atomic<uint32_t> currentBroadcastAddress = INADDR_BROADCAST;

/// Logs "error at <call>: <errno>" and gives false. It leaves errno alone for callers that log it again.
template <class... Pieces>
bool fail(Pieces const&... call) {
    int const error = errno;
    if (ovs::Log::isEnabled(ovs::MSG_ERROR)) {
        ovs::LogMsgBody message(ovs::MSG_ERROR, logChannel);
        ((message << "error at ") << ... << call) << ": " << error;
        ovs::Log::trace(message);
    }
    errno = error;
    return false;
}

template <class Call>
auto retryInterrupted(Call call) {
    auto result = call();
    while (result == -1 && errno == EINTR) {
        result = call();
    }
    return result;
}

/// An endpoint in the system's form.
struct SocketAddress {
    sockaddr_in value{};
    socklen_t size = sizeof(value);

    SocketAddress() = default;

    explicit SocketAddress(Endpoint endpoint) {
        value.sin_family = AF_INET;
        value.sin_addr.s_addr = htonl(endpoint.address);
        value.sin_port = htons(endpoint.port);
    }

    sockaddr* get() { return reinterpret_cast<sockaddr*>(&value); }
    Endpoint endpoint() const { return {ntohl(value.sin_addr.s_addr), ntohs(value.sin_port)}; }
};

bool setOption(int descriptor, int level, int option, int value, char const* name) {
    return setsockopt(descriptor, level, option, &value, sizeof(value)) == 0 ||
           fail("setsockopt(", name, ")");
}

/// The bytes that the peer has not taken yet.
int queuedBytes(int descriptor) {
    int count = 0;
    ioctl(descriptor, TIOCOUTQ, &count);
    return count;
}

bool waitUntilWritable(int descriptor) {
    constexpr int stepMs = 100;
    pollfd record{descriptor, POLLOUT, 0};
    int queued = queuedBytes(descriptor);
    for (uint32_t stalledMs = 0; stalledMs < stallLimitMs;) {
        if (int const ready = retryInterrupted([&] { return ::poll(&record, 1, stepMs); }); ready != 0) {
            return ready == 1;
        }
        // A slow peer can take a good deal before the system calls the socket writable again.
        int const before = std::exchange(queued, queuedBytes(descriptor));
        stalledMs = queued == before ? stalledMs + stepMs : 0;
    }
    errno = ETIMEDOUT;
    return false;
}

/// Waits for a connect that goes on in the background.
bool finishConnect(int descriptor, std::atomic<bool> const* isCancelled, uint32_t limitMs) {
    constexpr int checkMilliseconds = 100;
    pollfd record{descriptor, POLLOUT, 0};
    int ready = 0;
    for (uint32_t waitedMs = 0; ready == 0; waitedMs += checkMilliseconds) {
        if (isCancelled && *isCancelled) {
            errno = ECANCELED;
            return false;
        }
        if (waitedMs >= limitMs) {
            errno = ETIMEDOUT;
            return false;
        }
        ready = retryInterrupted([&] { return ::poll(&record, 1, checkMilliseconds); });
    }
    int error = 0;
    socklen_t size = sizeof(error);
    if (ready != 1 || getsockopt(descriptor, SOL_SOCKET, SO_ERROR, &error, &size) != 0) {
        return false;
    }
    errno = error;
    return error == 0;
}

ssize_t sendMessage(int descriptor, std::span<iovec const> parts, int flags, SocketAddress* peer = nullptr) {
    msghdr message{};
    message.msg_name = peer ? peer->get() : nullptr;
    message.msg_namelen = peer ? peer->size : 0;
    message.msg_iov = const_cast<iovec*>(parts.data());
    message.msg_iovlen = parts.size();
    return retryInterrupted([&] { return sendmsg(descriptor, &message, MSG_NOSIGNAL | flags); });
}

/// Sends as much as the socket takes at once; -1 on failure.
ssize_t sendSome(int descriptor, std::span<iovec const> parts) {
    ssize_t const sent = sendMessage(descriptor, parts, MSG_DONTWAIT);
    return sent == -1 && errno == EAGAIN && waitUntilWritable(descriptor) ? 0 : sent;
}

} // namespace

GatherList::GatherList(PacketChain const& packet) {
    packet.forEachPart([this](cstl::Bytes part) {
        if (_count < capacity) {
            _parts[_count] = {const_cast<std::byte*>(part.data()), part.size()};
        }
        ++_count;
    });
    if (!ok()) {
        OVS_LOG_ERROR(logChannel) << "cannot send a packet of " << _count << " parts, the limit is "
                                  << capacity;
    }
}

int socket(int domain, int type, int protocol) {
    int const descriptor = ::socket(domain, type | SOCK_CLOEXEC, protocol);
    if (descriptor == invalidSocket) {
        fail("socket()");
    }
    return descriptor;
}

int accept(int listener) {
    int const descriptor =
        retryInterrupted([&] { return accept4(listener, nullptr, nullptr, SOCK_CLOEXEC); });
    if (descriptor == invalidSocket && errno != EAGAIN) {
        fail("accept()");
    }
    return descriptor;
}

bool socketclose(int descriptor) {
    return ::close(descriptor) == 0 || fail("socketclose(sd=", descriptor, ")");
}

void shutdown(int descriptor) {
    ::shutdown(descriptor, SHUT_RDWR);
}

void endSending(int descriptor) {
    ::shutdown(descriptor, SHUT_WR);
}

bool setNonBlocking(int descriptor, bool isOn) {
    int const flags = fcntl(descriptor, F_GETFL);
    return (flags != -1 &&
            fcntl(descriptor, F_SETFL, isOn ? flags | O_NONBLOCK : flags & ~O_NONBLOCK) != -1) ||
           fail("fcntl(O_NONBLOCK, ", isOn, ")");
}

bool setBroadcast(int descriptor) {
    return setOption(descriptor, SOL_SOCKET, SO_BROADCAST, 1, "SO_BROADCAST");
}

bool setNoDelay(int descriptor) {
    return setOption(descriptor, IPPROTO_TCP, TCP_NODELAY, 1, "TCP_NODELAY");
}

bool setReceiveBuffer(int descriptor, uint32_t size) {
    return setOption(descriptor, SOL_SOCKET, SO_RCVBUF, static_cast<int>(size), "SO_RCVBUF");
}

bool setSendBuffer(int descriptor, uint32_t size) {
    return setOption(descriptor, SOL_SOCKET, SO_SNDBUF, static_cast<int>(size), "SO_SNDBUF");
}

bool bind(int descriptor, uint16_t port) {
    SocketAddress address({INADDR_ANY, port});
    return ::bind(descriptor, address.get(), address.size) == 0 || fail("bind(port=", port, ")");
}

bool listen(int descriptor, int maxQueue) {
    maxQueue = maxQueue == 0 ? defaultListenQueue : maxQueue;
    return ::listen(descriptor, maxQueue) == 0 || fail("listen(maxQueue=", maxQueue, ")");
}

bool connect(int descriptor, Endpoint peer, std::atomic<bool> const* isCancelled, uint32_t limitMs) {
    char dotted[INET_ADDRSTRLEN];
    formatAddress(peer.address, dotted, sizeof(dotted));
    SocketAddress address(peer);
    if (!setNonBlocking(descriptor, true)) {
        return false;
    }
    bool const isConnected = ::connect(descriptor, address.get(), address.size) == 0 ||
                             (errno == EINPROGRESS && finishConnect(descriptor, isCancelled, limitMs));
    return isConnected ? setNonBlocking(descriptor, false)
                       : fail("connect(ipAddress=", dotted, ", port=", peer.port, ")");
}

bool send(int descriptor, std::span<iovec const> parts) {
    size_t done = 0; // of the first part
    while (!parts.empty()) {
        // The caller's parts are not ours to change, so the rest of a begun one goes by itself.
        iovec const rest{static_cast<std::byte*>(parts[0].iov_base) + done, parts[0].iov_len - done};
        ssize_t const sent = sendSome(descriptor, done == 0 ? parts : std::span(&rest, 1));
        if (sent == -1) {
            return fail("sendmsg()");
        }
        done += static_cast<size_t>(sent);
        while (!parts.empty() && done >= parts[0].iov_len) {
            done -= parts[0].iov_len;
            parts = parts.subspan(1);
        }
    }
    return true;
}

bool isWritable(int descriptor) {
    pollfd record{descriptor, POLLOUT, 0};
    return ::poll(&record, 1, 0) == 1;
}

bool sendTo(int descriptor, std::span<iovec const> parts, Endpoint peer) {
    SocketAddress address(peer);
    return sendMessage(descriptor, parts, 0, &address) != -1;
}

bool broadcast(int descriptor, std::span<iovec const> parts, uint16_t port) {
    return sendTo(descriptor, parts, {broadcastAddress(), port}) || fail("WSASendTo()");
}

uint32_t broadcastAddress() {
    return currentBroadcastAddress;
}

void setBroadcastAddress(uint32_t address) {
    currentBroadcastAddress = address;
}

std::optional<size_t> receive(int descriptor, std::span<std::byte> buffer) {
    ssize_t const size =
        retryInterrupted([&] { return recv(descriptor, buffer.data(), buffer.size(), MSG_DONTWAIT); });
    int const error = errno;
    if (size > 0) {
        return static_cast<size_t>(size);
    }
    if (size == 0) {
        OVS_LOG_REPORT(logChannel) << "error at recv(): remote side has gracefully closed the connection";
    } else if (error == EAGAIN) {
        return 0;
    } else {
        OVS_LOG_REPORT(logChannel) << "error at recv(): " << error;
    }
    errno = size == 0 ? 0 : error;
    return std::nullopt;
}

std::optional<size_t> receiveFrom(int descriptor, std::span<std::byte> buffer, Endpoint& sender) {
    SocketAddress address;
    iovec part{buffer.data(), buffer.size()};
    msghdr message{};
    message.msg_name = address.get();
    message.msg_namelen = address.size;
    message.msg_iov = &part;
    message.msg_iovlen = 1;
    ssize_t const size =
        retryInterrupted([&] { return recvmsg(descriptor, &message, MSG_DONTWAIT | MSG_TRUNC); });
    if (size == -1) {
        return std::nullopt;
    }
    sender = address.endpoint();
    return static_cast<size_t>(size);
}

int peerName(int descriptor, char* text, size_t size) {
    SocketAddress address;
    if (getpeername(descriptor, address.get(), &address.size) != 0) {
        return -1;
    }
    return formatEndpoint(address.endpoint(), text, size);
}

int formatEndpoint(Endpoint endpoint, char* text, size_t size) {
    char dotted[INET_ADDRSTRLEN];
    formatAddress(endpoint.address, dotted, sizeof(dotted));
    char whole[sizeof(dotted) + sizeof(":65535")];
    int const length = std::snprintf(whole, sizeof(whole), "%s:%u", dotted, endpoint.port);
    if (static_cast<size_t>(length) >= size) {
        return -1;
    }
    std::strcpy(text, whole);
    return length;
}

bool formatAddress(uint32_t address, char* text, size_t size) {
    in_addr const stored{htonl(address)};
    return inet_ntop(AF_INET, &stored, text, static_cast<socklen_t>(size)) != nullptr;
}

Endpoint localAddress(int descriptor) {
    SocketAddress address;
    if (getsockname(descriptor, address.get(), &address.size) != 0) {
        fail("getsockname()");
        return {};
    }
    return address.endpoint();
}

std::optional<uint32_t> lookUp(char const* host, std::atomic<bool> const* isCancelled) {
    in_addr dotted;
    return inet_aton(host, &dotted) ? ntohl(dotted.s_addr) : detail::queryName(host, isCancelled);
}

} // namespace net::core::socketApi
