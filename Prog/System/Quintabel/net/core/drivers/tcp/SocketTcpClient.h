#pragma once

#include "net/core/drivers/tcp/SocketTcpBase.h"

namespace net::core::drivers {

/// Opens TCP connections, on the caller's thread.
class SocketTcpClient final : public SocketTcpBase,
                              public ext::IPv4Driver,
                              public ext::StringAddressableDriver {
public:
    SocketTcpClient(bool threaded, uint32_t linkCount, uint16_t defaultPort, TcpOptions const& options,
                    mem::PoolPtr const& pool)
        : SocketTcpBase(threaded, linkCount, options, pool), _defaultPort(defaultPort) {}

    ext::StringAddressableDriver* asStringAddressableDriver() override { return this; }
    ext::IPv4Driver* asIPv4Driver() override { return this; }

    LinkPtr connect(char const* address) override;
    LinkPtr connect(uint32_t address, uint16_t port) override;
    void cancelConnects() override { _isCancelled = true; }
    void setQuiet(bool isQuiet) override { _isQuiet = isQuiet; }
    uint32_t getLocalAddress(LinkPtr const& link) override;

private:
    uint16_t const _defaultPort;
    std::atomic<bool> _isCancelled = false;
};

} // namespace net::core::drivers
