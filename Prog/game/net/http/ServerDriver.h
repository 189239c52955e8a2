#pragma once

#include "net/core/drivers/PosixTcp.h"

namespace net {

/// A TCP client for the game's servers. One that doesn't answer a connect, or takes nothing of a send, for
/// five seconds counts as lost, or it could freeze the game.
inline core::DriverPtr createServerDriver(uint32_t linkCount, uint16_t defaultPort, bool noDelay) {
    constexpr uint32_t stallLimitMs = 5000;
    return core::drivers::createPosixTcpClient(/*threaded=*/true, linkCount, defaultPort, /*bufferSize=*/0,
                                               noDelay, core::getDefaultPool(), stallLimitMs);
}

} // namespace net
