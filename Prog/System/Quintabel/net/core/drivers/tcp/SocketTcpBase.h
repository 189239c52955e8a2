#pragma once

#include "net/core/detail/DriverThread.h"
#include "net/core/detail/LinkTable.h"
#include "net/core/detail/NetworkModules.h"
#include "net/core/drivers/SocketPollVector.h"
#include "net/core/drivers/tcp/TcpLink.h"

namespace net::core::drivers {

struct TcpOptions {
    bool noDelay;
    uint32_t receiveBufferSize; ///< 0 leaves the system's
    uint32_t sendBufferSize;    ///< 0 leaves the system's
    uint32_t readSize;
};

/// What TCP clients and servers share: the links, sending, and reading all their sockets with one wait.
class SocketTcpBase : public Driver {
public:
    /// One thread at a time; a second caller returns at once.
    void update() override;
    void send(SendTargetList* targets, PacketChain const& packet) override;

    /// Makes the reader look again at which sockets to watch.
    void wakeReader() const { _waker.signal(); }

protected:
    static constexpr char const* logChannel = "net::core::drivers::SocketTcp";
    static constexpr int pollMilliseconds = 1000;

    SocketTcpBase(bool threaded, uint32_t linkCount, TcpOptions const& options, mem::PoolPtr const& pool);

    bool startUp() override;
    void shutDown() override;

    bool isThreaded() const { return (capabilities() & kCapNeedsUpdate) == 0; }
    cstl::RefPtr<TcpLink> claimLink() { return _links.claim(); }

    /// Applies the options and makes the socket a blocking one.
    bool configureSocket(int descriptor) const;

    /// Whether the reader thread logs nothing.
    std::atomic<bool> _isQuiet = false;

private:
    void _asyncReadingStep() { _readSockets(pollMilliseconds); }
    void _readSockets(int milliseconds);

    crt::ComponentUse<detail::NetworkModules> _networkModules;
    TcpOptions const _options;
    detail::LinkTable<TcpLink> _links;
    mem::PoolArray<std::byte> _readBuffer;
    std::atomic<bool> _isUpdating = false;
    PollWaker _waker;
    detail::DriverThread _reader;
};

} // namespace net::core::drivers
