/*
 * Tests calls that travel over a link in a ViaSingleLink group, both as the bytes a Speaker sends
 * and as its reaction to bytes sent back. Most tests use a local pair with a recorder at the far
 * end, which collects outgoing packets and injects altered or invented ones. One test talks over
 * TCP to a Python peer. A call that is refused leaves no trace in the speaker's list.
 */
#include "net/core/drivers/PosixTcp.h"
#include "net/rpc/groups/ViaSingleLink.h"
#include "tests/net/NetTest.h"
#include "tests/net/Speaker.h"
#include "tests/support/python_peer/PythonPeer.h"

#include <random>

namespace net::test {
namespace {

using rpc::groups::ViaSingleLink;
using Calls = Speaker::Calls;

// Built in declaration order: the peer and the group need the two ends, and the speaker needs the
// group.
struct LinkedSpeaker {
    explicit LinkedSpeaker(bool withChecks, uint32_t capacity = 2)
        : ends(createLocal(1, 0, pool())->createPair()),
          peer(ends.server),
          group(capacity, ends.client, withChecks),
          speaker(&group) {}

    Local::Ends ends;
    PacketRecorder peer;
    ViaSingleLink group;
    Speaker speaker;
};

TEST(LinkCalls, AreExchangedWithAPythonPeerAndItsTruncatedOnesDropped) {
    // Runs the exchange once with chunks of a single byte and once with large ones; the calls
    // received must not differ.
    for (char const* chunkSize : {"1", "65536"}) {
        support::PythonPeer peer(peerScript, {"calls", chunkSize});
        DriverPtr const client = wrapForCapabilities(
            createPosixTcpClient(true, 1, peer.readPort(), 0, true, pool()), 3, 1, pool());
        PacketRecorder link(connect(client, "localhost"));
        ViaSingleLink group(1, link.link(), true);
        Speaker speaker(&group);

        speaker.rpc_say("hi");
        speaker.rpc_mix(true, 200, 40000, -5, 4000000000);
        ASSERT_TRUE(link.waitForDisconnection());
        EXPECT_EQ(speaker.calls, Calls({"hi", "1;200;40000;-5;4000000000;"}));
        EXPECT_EQ(peer.finish(), 0);
    }
}

TEST(LinkCalls, WithoutChecksNameOnlyObjectAndMethod) {
    LinkedSpeaker side(false, 200);
    // With side.speaker these fill the 200 places of the group, so the last one gets id 200.
    std::vector<Speaker> others(199);
    for (Speaker& other : others) {
        other.attach(&side.group);
    }
    side.speaker.rpc_say("hi");
    others.back().rpc_ping();
    side.ends.server->disconnect();
    side.speaker.rpc_ping();
    // Object, method, arguments: 01 00 is method 0 of object 1, followed by the text with a 01 in
    // front and a zero behind. Id 200 takes two bytes, C8 01, as 72 + 128. The ping after the
    // disconnection is not sent.
    EXPECT_EQ(side.peer.take(), Packets({fromHex("01 00 01686900"), fromHex("C801 01")}));
}

TEST(LinkCalls, AnyChangeToTheHeaderDropsTheCall) {
    LinkedSpeaker side(true);
    side.speaker.rpc_ping();
    std::string const good = side.peer.take().at(0);
    // A ping has no arguments, so the packet is all header and every bit of it must count.
    for (size_t bit = 0; bit < good.size() * 8; ++bit) {
        std::string spoilt = good;
        spoilt[bit / 8] ^= 1 << bit % 8;
        side.peer.send(spoilt);
    }
    EXPECT_EQ(side.speaker.calls, Calls());
    side.peer.send(good);
    EXPECT_EQ(side.speaker.calls, Calls({"ping"}));
}

TEST(LinkCalls, AddressesCrossALinkInNeitherDirection) {
    LinkedSpeaker side(false);
    cstl::RefPtr<Token> const token = cstl::makeRef<Token>();
    int counter = 0;
    side.speaker.rpc_keep(token);
    side.speaker.rpc_bump(&counter);
    // Neither call is sent, and the dropped one has given back its reference to the token.
    EXPECT_EQ(side.peer.take(), Packets());
    EXPECT_EQ(token->getRefCount(), 1u);

    // Even the true address of a live counter must not be used when it comes from the link.
    int* const address = &counter;
    side.peer.send(fromHex("01 03") + std::string(sizeof(void*), '\0'));
    side.peer.send(fromHex("01 04") + std::string(reinterpret_cast<char const*>(&address), sizeof(address)));
    EXPECT_EQ(side.speaker.calls, Calls());
    EXPECT_EQ(counter, 0);
}

TEST(LinkCalls, GarbageRunsNoMethod) {
    LinkedSpeaker side(true);
    side.speaker.rpc_say("");
    std::string const header = side.peer.take().at(0).substr(0, 10);
    std::mt19937 random(5);
    for (int i = 0; i < 5000; ++i) {
        std::string garbage(random() % 24, '\0');
        // Half of the bytes are 1, which is the speaker's id and also the byte in front of a text,
        // so that some packets get past the first fields.
        std::ranges::generate(garbage, [&] { return static_cast<char>(random() % 2 ? random() : 1); });
        side.peer.send(garbage);
        // A sound header before a text that never ends.
        std::erase(garbage, '\0');
        side.peer.send(header + garbage);
    }
    EXPECT_EQ(side.speaker.calls, Calls());
}

} // namespace
} // namespace net::test
