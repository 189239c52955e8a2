#include "game/net/proxy/Driver.h"
#include "game/net/proxy/ReliableBoundary.h"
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

class LinkKeeper final : public net::proxy::INetEventHandler {
public:
    void onConnected(LinkPtr const& link) override { connected.set_value(link); }
    void onConnectFailed(LinkPtr const&) override { ADD_FAILURE(); }
    void onDisconnected(LinkPtr const&) override { ADD_FAILURE(); }
    void onDisconnectedFromServer(LinkPtr const&) override { ADD_FAILURE(); }

    std::promise<LinkPtr> connected;
};

} // namespace

TEST_F(Proxy, FramingDeliversTheSameMessagesHoweverTheStreamIsSplit) {
    Packets const messages = {"", "abc", std::string(300, 'x'), std::string(9000, 'y'), "z", ""};
    std::string const stream = fromHex("0000 0003") + "abc" + fromHex("012C") + messages[2] +
                               fromHex("2328") + messages[3] + fromHex("0001") + "z" + fromHex("0000");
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
    for (std::string const& message : {longest + "x", longest, std::string()}) {
        client.send(message);
    }
    expectBytes(*server.take(), fromHex("FFFF") + longest + fromHex("0000"));
    EXPECT_EQ(log.count("too long"), 1u);
}

TEST_F(Proxy, TheTunnelWritesExactlyTheseBytes) {
    LinkKeeper keeper;
    auto const driver = net::proxy::createDriver(framing(), &keeper);
    EXPECT_FALSE(driver->connect(server.address().c_str()));
    driver->createTunnel(server.address().c_str(), "a", "b");
    auto const peer = server.take();
    expectBytes(*peer, fromHex("0010 0A06 637265617465 1206 0A0161 120162"));

    peer->send(fromHex("0013 0A09") + "connected" + fromHex("1206 0A0161 120162"));
    LinkPtr const link = keeper.connected.get_future().get();
    driver->close();
    link->send(cstl::asBytes("\1\2\3"));
    expectBytes(*peer, fromHex("0014 0A08 73656E6464617461 1208 0A0161 1203010203"));
    static_cast<net::proxy::Link&>(*link).sendPing();
    expectBytes(*peer, fromHex("000A 0A04 70696E67 12020800"));
}
