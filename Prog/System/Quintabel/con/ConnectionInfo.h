#pragma once

#include <cstdint>

namespace con {

/// What a client or server is made from, and what a server knows of each client.
struct ConnectionInfo {
    enum Flags : uint32_t {
        Network = 1, ///< without it nothing is made
        HasHostName = 2,
        HasAddress = 4,
        HasPort = 8,
        HasBufferSize = 32,
    };

    enum Kind : uint32_t { Tcp };
    enum Role : uint32_t { Server, Client };

    bool asksForTcp() const { return (flags & Network) && kind == Tcp; }

    uint32_t flags = 0;
    Kind kind = Tcp;
    Role role = Server;
    char hostName[256] = {};
    uint32_t address = 0; ///< IPv4, in host order
    uint16_t port = 0;
    uint32_t bufferSize = 0;
};

enum Result { Done = 0, BadIndex = 2, NoLink = 4, NoClients = 8 };

} // namespace con
