/*
 * Checks the proxy's tunnel protocol down to its bytes, and the framing that carries messages over
 * a TCP stream. The TCP tests talk to a server that only records, so they can compare the raw
 * stream and answer by hand. The tests over the local driver have neither sockets nor framing:
 * there the server reacts while the tunnel is still being created, which exposes mistakes in the
 * order of its steps. Tunnel events arrive at a watcher that keeps them as one string, so a
 * missing, repeated or misplaced event changes the result.
 */
#include "game/net/proxy/Driver.h"
#include "game/net/proxy/ReliableBoundary.h"
#include "net/core/drivers/Local.h"
#include "net/core/drivers/PosixTcp.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/links/LinkAcceptor.h"
#include "tests/support/log/LogCapture.h"

#include <gtest/gtest.h>

#include <future>
#include <numeric>

using namespace net::core;
using support::fromHex;
using support::PacketRecorder;
using support::Packets;

namespace {

class Proxy : public testing::Test {
protected:
    /// The framing over a TCP client that reads at most `readSize` bytes at once.
    static DriverPtr framing(uint32_t readSize = 0) {
        DriverPtr const tcp = drivers::createPosixTcpClient(true, 1, 0, readSize, true, getDefaultPool());
        return net::proxy::createReliableBoundary(tcp, 1, getDefaultPool());
    }

    static std::string readBytes(PacketRecorder& peer, size_t count) {
        std::string bytes;
        // TCP may deliver the bytes in any number of pieces, so each poll appends what has arrived
        // since the last one. Surplus bytes stay in the result and make the comparison fail.
        EXPECT_TRUE(support::waitUntil([&] {
            Packets const packets = peer.take();
            bytes = std::accumulate(packets.begin(), packets.end(), bytes);
            return bytes.size() >= count;
        }));
        return bytes;
    }

    static void expectBytes(PacketRecorder& peer, std::string const& expected) {
        EXPECT_EQ(readBytes(peer, expected.size()), expected);
    }

    support::LinkAcceptor server{drivers::createPosixTcpServer(true, 4, 0, 0, true, getDefaultPool())};
};

/// Notes a tunnel's events, and keeps its link.
class TunnelWatcher final : public net::proxy::INetEventHandler {
public:
    void onConnected(LinkPtr const& link) override {
        // Noted before the promise is fulfilled, so whoever gets the link from the future also
        // sees this event. A second connection would make `set_value` throw.
        events += "connected;";
        connected.set_value(link);
    }
    void onConnectFailed(LinkPtr const&) override { events += "failed;"; }
    void onDisconnected(LinkPtr const&) override { events += "disconnected;"; }
    void onDisconnectedFromServer(LinkPtr const&) override { events += "dismissed;"; }

    std::string events;
    std::promise<LinkPtr> connected;
};

// Each part is preceded by a tag byte and its length: 9 for the word, 6 for the pair of names. The
// total is 2 + 9 + 2 + 6 = 19 bytes, hence the frame length 0x13 where this is sent over TCP.
std::string const connectedAToB = fromHex("0A09") + "connected" + fromHex("1206 0A0161 120162");

} // namespace

TEST_F(Proxy, FramingDeliversTheSameMessagesHoweverTheStreamIsSplit) {
    Packets const messages = {"", "abc", std::string(300, 'x'), std::string(9000, 'y'), "z", ""};
    // A frame is a big-endian 16-bit length and then the content: 0x012C is 300, 0x2328 is 9000.
    // Empty messages at both ends must be delivered too.
    std::string const stream = fromHex("0000 0003") + "abc" + fromHex("012C") + messages[2] +
                               fromHex("2328") + messages[3] + fromHex("0001") + "z" + fromHex("0000");
    // Reads of one byte split even the lengths, while larger reads can hold several messages. The
    // stream has 9316 bytes, so 4096 takes at least three reads.
    for (uint32_t const readSize : {1, 2, 7, 4096, 0}) {
        PacketRecorder client(
            framing(readSize)->asStringAddressableDriver()->connect(server.address().c_str()));
        auto const peer = server.take();
        peer->send(stream);
        EXPECT_EQ(client.waitAndTake(messages.size()), messages) << readSize;
    }
}

TEST_F(Proxy, FramingSendsNothingOfAMessageThatIsTooLong) {
    support::LogCapture log;
    PacketRecorder client(framing()->asStringAddressableDriver()->connect(server.address().c_str()));
    std::string const longest(65535, 'x');
    // 65536 bytes don't fit a 16-bit length. Neither a length nor a part of that message may go
    // out, or the peer would misread the two good ones that follow.
    for (std::string const& message : {longest + "x", longest, std::string()}) {
        client.send(message);
    }
    expectBytes(*server.take(), fromHex("FFFF") + longest + fromHex("0000"));
    EXPECT_EQ(log.count("too long"), 1u);
}

TEST_F(Proxy, TheTunnelWritesExactlyTheseBytes) {
    TunnelWatcher watcher;
    auto const driver = net::proxy::createDriver(framing(), &watcher);
    // A plain connection is refused here; links come only from `createTunnel`.
    EXPECT_FALSE(driver->connect(server.address().c_str()));
    driver->createTunnel(server.address().c_str(), "a", "b");
    auto const peer = server.take();
    expectBytes(*peer, fromHex("0010 0A06 637265617465 1206 0A0161 120162"));

    peer->send(fromHex("0013") + connectedAToB);
    LinkPtr const link = watcher.connected.get_future().get();
    // The link must outlive the closing of its driver: it still sends data and pings, and no
    // disconnection is reported.
    driver->close();
    link->send(cstl::asBytes("\1\2\3"));
    expectBytes(*peer, fromHex("0014 0A08 73656E6464617461 1208 0A0161 1203010203"));
    static_cast<net::proxy::Link&>(*link).sendPing();
    expectBytes(*peer, fromHex("000A 0A04 70696E67 12020800"));
    EXPECT_EQ(watcher.events, "connected;");
}

// Over the loopback driver, the server has acted before the tunnel's next step.

TEST_F(Proxy, ATunnelThatOpensAtOnceIsNotLeftWaiting) {
    DriverPtr const local = drivers::createLocal(1, 0, getDefaultPool());
    support::LinkAcceptor const quickServer(
        local, [](LinkPtr const& link, std::string const&) { link->send(cstl::asBytes(connectedAToB)); });
    TunnelWatcher watcher;
    auto const driver = net::proxy::createDriver(local, &watcher);
    driver->createTunnel("", "a", "b");
    // The tunnel has had its answer inside `createTunnel`, so closing the driver at once must not
    // lose it.
    driver->close();
    // Has to be fatal, since the future below would block for ever without a connection.
    ASSERT_EQ(watcher.events, "connected;");
    EXPECT_TRUE(watcher.connected.get_future().get()->isOpen());
}

TEST_F(Proxy, AServerThatHangsUpBeforeTheTunnelListensFailsItOnce) {
    struct RudeServer : IncomingLinksProcessor {
        void onIncomingLink(IncomingLinksSource*, LinkPtr const& incoming) override {
            link = incoming;
            // Hangs up while the client is still inside its connection attempt, before the tunnel
            // can listen to the link.
            link->disconnect();
        }
        LinkPtr link;
    } rudeServer;
    // Declared after `rudeServer`, which it refers to by pointer, so that it is destroyed first.
    auto const local = drivers::createLocal(1, 0, getDefaultPool());
    local->addProcessor(&rudeServer);
    TunnelWatcher watcher;
    auto const driver = net::proxy::createDriver(local, &watcher);
    driver->createTunnel("", "a", "b");
    // One failure, with no disconnection reported beside it.
    EXPECT_EQ(watcher.events, "failed;");
    driver->close();
}
