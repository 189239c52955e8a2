/*
 * Checks a link pair that carries a guaranteed stream inside ordinary datagrams. What is sent on
 * the slave waits in a ring and travels with the master's next datagrams, so the tests send on the
 * master to move data and to acknowledge what came in. A datagram holds the count of stream bytes
 * received, a block size as a varint, the block (its stream position, then messages with their
 * lengths) and the master's payload. Some tests join two sides; others write the peer's bytes by
 * hand.
 */
#include "net/core/drivers/PosixUdp.h"
#include "net/core/drivers/SlaveReliableDelivery.h"
#include "net/core/drivers/reliable/GuaranteedStream.h"
#include "tests/net/NetTest.h"
#include "tests/support/python_peer/PythonPeer.h"

namespace net::test {
namespace {

struct Side {
    explicit Side(LinkPair const& pair) : master(pair.master), slave(pair.slave) {}
    Side(LinkPtr const& lower, uint32_t ringSize)
        : Side(createSlaveReliableDelivery(lower, ringSize, pool())) {}

    PacketRecorder master;
    PacketRecorder slave;
};

/// One side with a ring of 8 bytes, and the wire to its peer.
struct Exposed {
    Wire loopback;
    Local::Ends ends = loopback.local->createPair();
    Side side{ends.client, 8};
    PacketRecorder wire{ends.server};
};

TEST(ReliableDelivery, LosesAndReordersNothingThroughARelayThatDoes) {
    // The window keeps unacknowledged data inside the ring of 1021 bytes. A message takes at most
    // 12 (a length byte, three digits, eight dots), so even two windows need only 40 x 12 = 480.
    constexpr size_t messageCount = 500, window = 20;
    DriverPtr const drivers[] = {createPosixUdp(true, 1, 0, 0, pool()),
                                 createPosixUdp(true, 1, 0, 0, pool())};
    support::PythonPeer relay(peerScript,
                              {"relay", std::to_string(drivers[1]->asLinksEmittingDriver()->getLocalPort())});
    std::string const address = "127.0.0.1:" + std::to_string(relay.readPort());
    // The stream is many times the ring, so it wraps again and again.
    Side sides[] = {{connect(drivers[0], address), 1021}, {connect(drivers[1], address), 1021}};

    Packets messages;
    for (size_t i = 0; i < messageCount; ++i) {
        messages.push_back(i % 7 == 0 ? "" : std::to_string(i) + std::string(i % 9, '.'));
    }
    size_t sent = 0, datagramCount = 0;
    ASSERT_TRUE(waitUntil([&] {
        // Each side's progress shows that it has had the other's acknowledgements of a window earlier.
        size_t const arrived = std::min(sides[0].slave.packets().size(), sides[1].slave.packets().size());
        bool const maySend = sent < std::min(messageCount, arrived + window);
        for (Side const& side : sides) {
            if (maySend) {
                side.slave.send(messages[sent]);
            }
            side.master.send(std::to_string(datagramCount));
        }
        sent += maySend;
        ++datagramCount;
        // A closed link ends the wait too, and the comparison below then fails without a timeout.
        return arrived >= messageCount || !sides[0].master.link()->isOpen() ||
               !sides[1].master.link()->isOpen();
    }));
    for (Side& side : sides) {
        EXPECT_EQ(side.slave.take(), messages);
        std::vector<int> numbers;
        // Compared as numbers, since "10" sorts before "9" as text. Had they come in order, the
        // relay would have reordered nothing for the slave to put right.
        std::ranges::transform(side.master.take(), std::back_inserter(numbers),
                               [](auto& n) { return std::stoi(n); });
        EXPECT_FALSE(std::ranges::is_sorted(numbers)) << "the relay did no harm";
    }
    EXPECT_EQ(relay.finish(), 0);
}

TEST(ReliableDelivery, SendsAsManyWholeMessagesAsADatagramHolds) {
    DriverPtr const drivers[] = {createPosixUdp(true, 1, 0, 0, pool()),
                                 createPosixUdp(true, 1, 0, 0, pool())};
    auto const linkTo = [&](int from, int to) {
        uint16_t const port = drivers[to]->asLinksEmittingDriver()->getLocalPort();
        return drivers[from]->asIPv4Driver()->connect(loopbackAddress, port);
    };
    Side sides[] = {{linkTo(0, 1), 65536}, {linkTo(1, 0), 65536}};
    Packets messages;
    // Twelve messages of 1000 bytes with two-byte lengths make 12024 bytes, too much for one
    // datagram. The later ones need the acknowledgements that side 1's ticks carry back.
    for (char letter = 'a'; letter < 'm'; ++letter) {
        messages.emplace_back(1000, letter);
        sides[0].slave.send(messages.back());
    }
    EXPECT_TRUE(waitUntil([&] {
        for (Side const& side : sides) {
            side.master.send("tick");
        }
        return sides[1].slave.packets().size() == messages.size();
    }));
    EXPECT_EQ(sides[1].slave.take(), messages);

    LogCapture log;
    // The ring of 65536 has room for this; it is refused because it could not be sent in one
    // piece.
    sides[0].slave.send(std::string(9000, 'x'));
    EXPECT_EQ(log.texts().front(), "a guaranteed message is too long for a datagram");
    EXPECT_FALSE(sides[0].master.link()->isOpen());
}

TEST(ReliableDelivery, CutsNoMessageWhateverTheMastersPayloadLeavesRoomFor) {
    Wire wire;
    Local::Ends const ends = wire.local->createPair();
    Side const sides[] = {{ends.client, 65536}, {ends.server, 65536}};
    for (int i = 0; i < 8; ++i) {
        sides[0].slave.send(
            std::string(1024, 'g')); // Its length's first byte could pass for that of an empty one.
    }
    // The room left for the stream grows as the payload shrinks, over more steps than the 1026
    // bytes of one message, so the end of the room falls at each place within a message. Side 1
    // sends nothing back, so nothing is acknowledged and each datagram starts at the first message
    // again; the eighth does not get through.
    for (size_t payload = 1100; payload > 0; --payload) {
        sides[0].master.send(std::string(payload, 'm'));
        ASSERT_TRUE(sides[0].master.link()->isOpen()) << payload;
    }
    EXPECT_EQ(sides[1].slave.packets().size(), 7u);
}

TEST(ReliableDelivery, RepeatsGuaranteedBytesUntilTheyAreAcknowledged) {
    Exposed test;
    test.side.master.send("m");
    test.side.slave.send("ab");
    test.side.slave.send("");
    test.side.master.send("");
    // The first confirms 3 of the 4 bytes sent (02 61 62); the second, with an older count of 1,
    // must not take that back. Both carry the same block, so "x" is delivered once but the payload
    // "y" twice.
    for (char const* datagram : {"00000003 06 00000000 0178 79", "00000001 06 00000000 0178 79"}) {
        test.wire.send(fromHex(datagram));
    }
    // Takes 7 bytes with its length and joins the one still unconfirmed, 00, which fills the ring
    // of 8 exactly. The last datagram therefore has position 3 and block size 4 + 1 + 7 = 12, or
    // 0C.
    test.side.slave.send("cdefgh");
    test.side.master.send("n");
    EXPECT_EQ(test.wire.take(), Packets({fromHex("00000000 00 6D"), fromHex("00000000 08 00000000 02616200"),
                                         fromHex("00000002 0C 00000003 00 06636465666768 6E")}));
    EXPECT_EQ(test.side.slave.take(), Packets({"x"}));
    EXPECT_EQ(test.side.master.take(), Packets({"y", "y"}));
}

TEST(ReliableDelivery, KeepsTheOrderWhenAnAnswerBringsTheNextDatagramAtOnce) {
    Exposed test;
    // The second datagram arrives inside the delivery of "a", while "b" of the first is still to
    // come. It repeats both and adds "c"; none may be skipped, doubled or swapped.
    PacketRecorder const answerer(test.side.slave.link(), [&](LinkPtr const&, std::string const& message) {
        if (message == "a") {
            test.wire.send(fromHex("00000000 0A 00000000 0161 0162 0163"));
        }
    });
    test.wire.send(fromHex("00000000 08 00000000 0161 0162"));
    EXPECT_EQ(test.side.slave.take(), Packets({"a", "b", "c"}));
}

TEST(ReliableDelivery, RefusesABlockThatRunsPastTheLastStreamPosition) {
    GuaranteedStream stream(0, nullptr, pool());
    stream.markReceived(UINT32_MAX - 2);
    // The result is true for a block to be refused: 2 bytes from here end at UINT32_MAX, a third
    // would wrap to 0.
    EXPECT_FALSE(stream.checkBlock(UINT32_MAX - 2, 2));
    EXPECT_TRUE(stream.checkBlock(UINT32_MAX - 2, 3));
}

TEST(ReliableDelivery, APeerThatBreaksTheProtocolIsDisconnected) {
    // The block size counts the 4 position bytes, so 04 leaves no data, while 06 promises one byte
    // more than there is. 8080 and 80 are varints whose last byte is missing, and FFFFFFFF0F is
    // 0xFFFFFFFF, which must not overflow a length check.
    std::pair<char const*, char const*> const cases[] = {
        {"00000000", "incoming message too small, disconnecting"},
        {"00000000 04 00000000", "invalid guaranteed block header (too small), disconnecting"},
        {"00000000 06 00000000 00", "invalid guaranteed block header (too big), disconnecting"},
        {"00000000 FFFFFFFF0F 00000000 00", "invalid guaranteed block header (too big), disconnecting"},
        {"00000000 8080", "invalid guaranteed block header (too big), disconnecting"},
        {"00000001 00", "remote side confirmed data that was never sent, disconnecting"},
        {"00000000 05 FFFFFFFF 00", "incoming data with gap - disconnecting"},
        {"00000000 05 00000000 80", "too big guaranteed message, disconnecting"},
        {"00000000 09 00000000 FFFFFFFF0F", "too big guaranteed message, disconnecting"},
    };
    for (auto const& [datagram, message] : cases) {
        Exposed test;
        LogCapture log;
        test.wire.send(fromHex(datagram));
        EXPECT_EQ(log.texts(), Packets({message})) << datagram;
        for (PacketRecorder const* link : {&test.side.master, &test.side.slave}) {
            EXPECT_EQ(link->disconnections(), 1);
            EXPECT_EQ(link->packets(), Packets());
        }
    }
}

TEST(ReliableDelivery, AFullRingDisconnects) {
    // With its length byte "1234567" fills all 8 bytes, so not even the next length fits; "123456"
    // leaves one, enough for the length but not for "x".
    for (auto const& [first, message] : {std::pair("1234567", "block size"), {"123456", "block data"}}) {
        Exposed test;
        LogCapture log;
        test.side.slave.send(first);
        test.side.slave.send("x");
        EXPECT_EQ(log.texts(), Packets({"failed to store guaranteed "s + message}));
        EXPECT_EQ(test.wire.disconnections(), 1);
    }
}

} // namespace
} // namespace net::test
