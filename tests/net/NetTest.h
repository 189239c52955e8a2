#pragma once

#include "net/core/drivers/Local.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/links/LinkAcceptor.h"
#include "tests/support/log/LogCapture.h"

#include <gmock/gmock.h>

// What all tests of this folder start from.
namespace net::test {

using namespace net::core;
using namespace net::core::drivers;
using namespace std::string_literals;
using support::fromHex;
using support::LinkAcceptor;
using support::LogCapture;
using support::PacketRecorder;
using support::Packets;
using support::waitUntil;

inline constexpr uint32_t loopbackAddress = 0x7F000001;
inline constexpr char const* peerScript = "tests/net/peer.py";

inline mem::PoolPtr const& pool() {
    return getDefaultPool();
}

inline LinkPtr connect(DriverPtr const& driver, std::string const& address) {
    return driver->asStringAddressableDriver()->connect(address.c_str());
}

inline std::string describe(LinkPtr const& link, size_t size = 64) {
    std::string text(size, '?');
    int const length = link->describe(text.data(), size);
    return length < 0 ? "refused" : text.substr(0, static_cast<size_t>(length));
}

inline void echo(LinkPtr const& link, std::string const& packet) {
    link->send(cstl::asBytes(packet));
}

/// A loopback driver to put layers on, whose far ends let a test see and forge the bytes on the wire.
struct Wire {
    cstl::RefPtr<Local> local = createLocal(4, 1 << 16, pool());

    struct Connection {
        explicit Connection(LinkPtr top, LinkPtr bottom) : user(std::move(top)), wire(std::move(bottom)) {}

        PacketRecorder user; ///< above the layer
        PacketRecorder wire; ///< the peer, below any layer
    };

    /// A new connection through `layer`, which stands on `local`.
    Connection open(DriverPtr const& layer) const {
        Local::Ends const ends = local->createPair();
        return Connection(layer->asWrappingDriver()->wrap(ends.client), ends.server);
    }
};

} // namespace net::test
