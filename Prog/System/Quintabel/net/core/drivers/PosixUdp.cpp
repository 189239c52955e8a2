#include "net/core/drivers/PosixUdp.h"

#include "net/core/drivers/udp/UdpDriver.h"

namespace net::core::drivers {

DriverPtr createPosixUdp(bool threaded, uint32_t linkCount, uint16_t localPort, uint16_t defaultRemotePort,
                         mem::PoolPtr const& pool) {
    return Driver::create<PosixUdp>(pool, threaded, linkCount, localPort, defaultRemotePort);
}

} // namespace net::core::drivers
