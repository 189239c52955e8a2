#include "net/core/drivers/PosixTcp.h"

#include "net/core/drivers/tcp/SocketTcpClient.h"
#include "net/core/drivers/tcp/SocketTcpServer.h"
#include "ovs/Log.h"

namespace net::core::drivers {
namespace {

constexpr uint32_t maxBufferSize = 4 * 1024 * 1024;
constexpr uint32_t defaultReadSize = 65535;

TcpOptions makeOptions(uint32_t bufferSize, bool noDelay) {
    if (bufferSize > maxBufferSize) {
        OVS_LOG_WARNING("net::core::drivers::PosixTcp")
            << "maximum tcp buffers size for posix is currently 4mb, truncating size";
        bufferSize = maxBufferSize;
    }
    return {.noDelay = noDelay,
            .receiveBufferSize = bufferSize,
            .sendBufferSize = bufferSize,
            .readSize = bufferSize == 0 ? defaultReadSize : bufferSize};
}

} // namespace

DriverPtr createPosixTcpClient(bool threaded, uint32_t linkCount, uint16_t defaultPort, uint32_t bufferSize,
                               bool noDelay, mem::PoolPtr const& pool) {
    return Driver::create<SocketTcpClient>(pool, threaded, linkCount, defaultPort,
                                           makeOptions(bufferSize, noDelay));
}

DriverPtr createPosixTcpServer(bool threaded, uint32_t linkCount, uint16_t port, uint32_t bufferSize,
                               bool noDelay, mem::PoolPtr const& pool) {
    return Driver::create<SocketTcpServer>(pool, threaded, linkCount, port, makeOptions(bufferSize, noDelay));
}

} // namespace net::core::drivers
