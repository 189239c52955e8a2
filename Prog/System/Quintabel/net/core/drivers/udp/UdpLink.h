#pragma once

#include "net/core/detail/ContainedGenericLink.h"
#include "net/core/socketApi.h"

namespace net::core::drivers {

/// One remote address and port of a UDP socket.
class UdpLink final : public detail::ContainedGenericLink {
public:
    explicit UdpLink(Driver& driver) : ContainedGenericLink(driver) {}

    void open(socketApi::Endpoint peer) {
        _peer = peer;
        setState(LinkState::Open);
    }

    /// The caller holds a use, and has seen the link open.
    socketApi::Endpoint peer() const { return _peer; }

    int describe(char* text, size_t size) const override {
        return socketApi::formatEndpoint(_peer, text, size);
    }

private:
    socketApi::Endpoint _peer;
};

} // namespace net::core::drivers
