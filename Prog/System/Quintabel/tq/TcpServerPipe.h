#pragma once

#include "net/core/detail/NetworkModules.h"
#include "net/core/socketApi.h"
#include "tq/Pipe.h"

namespace tq::transport {

/// The connection of one desktop tool. When that ends, there is no second.
class TcpServerPipe final : public Pipe {
public:
    static constexpr uint16_t firstListeningPort = 31313;
    static constexpr uint16_t toolsAnnouncePort = 30303;

    /// Listens on the first free port, and waits for as long as no tool connects. Meanwhile it announces
    /// itself by broadcast about once a second.
    explicit TcpServerPipe(uint16_t firstPort = firstListeningPort,
                           uint16_t announcePort = toolsAnnouncePort);
    ~TcpServerPipe() override;

    void write(cstl::Bytes bytes) override;

private:
    /// Gives the port, or 0 after a failure, which is reported.
    uint16_t _listen(uint16_t firstPort);
    void _awaitClient(int announcer, uint16_t port, uint16_t announcePort);

    crt::ComponentUse<net::core::detail::NetworkModules> _networkModules;
    int _listener = net::core::socketApi::invalidSocket;
    int _client = net::core::socketApi::invalidSocket;
};

} // namespace tq::transport
