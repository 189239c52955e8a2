/*
 * Tests the driver layers that frame, check, pack or count packets on their way to a link. In most
 * tests the user end of a connection sits above the layer and the wire end below it: what the user
 * sends is read from the wire as raw bytes, and raw bytes sent on the wire show what the layer
 * delivers or drops. Reopening a connection on the same layer shows whether state leaks from one
 * to the next. The locking test uses real sockets instead, because it needs a send that blocks.
 */
#include "mem/CreatePool.h"
#include "net/core/drivers/MultiMessage.h"
#include "net/core/drivers/PosixTcp.h"
#include "net/core/drivers/ReliableBoundary.h"
#include "net/core/drivers/ReliableContent.h"
#include "net/core/drivers/Signature.h"
#include "net/core/drivers/SlaveReliableDelivery.h"
#include "net/core/drivers/Statistics.h"
#include "tests/net/NetTest.h"
#include "tests/support/links/ClosedPort.h"
#include "tests/support/memory/AllocationCounter.h"

#include <poll.h>
#include <unistd.h>

namespace net::test {
namespace {

using Decision = FlushPolicy::Decision;

// Holds 65536 bytes taken from the common pool, few enough for a test to exhaust.
mem::PoolPtr smallPool() {
    mem::PoolPtr small;
    mem::createBufferPool(small, "small", 1 << 16, pool(), true);
    return small;
}

TEST(LengthPrefix, DeliversTheSameMessagesHoweverTheStreamIsSplit) {
    Wire wire;
    DriverPtr const layer = createReliableBoundary(wire.local, 1, pool());
    Packets const messages{"", "abc", std::string(8192, 'i'), std::string(20000, 'h'), "after", ""};
    // Size 1 splits even the prefixes, which take one byte for 3, two for 8192 and three for
    // 20000; size 65536 delivers the whole stream in one piece.
    for (size_t const chunkSize : {1, 2, 7, 4096, 65536}) {
        Wire::Connection connection = wire.open(layer);
        std::string stream;
        for (std::string const& message : messages) {
            connection.user.send(message);
            stream += connection.wire.take().at(0);
        }
        // An overlong length of zero, and a torso that must not reach the slot's next connection.
        stream += fromHex("80 80 80 80 80 01  05 61");
        for (size_t start = 0; start < stream.size(); start += chunkSize) {
            connection.wire.send(stream.substr(start, chunkSize));
        }
        // The overlong zero adds one empty message. The torso announces five bytes and brings one,
        // so it adds nothing.
        Packets expected = messages;
        expected.emplace_back();
        EXPECT_TRUE(connection.user.take() == expected) << chunkSize;
    }
}

TEST(LengthPrefix, AllocatesOnlyForALongMessageInPiecesAndOnlyOnce) {
    Wire wire;
    mem::PoolPtr const small = smallPool();
    Wire::Connection connection = wire.open(createReliableBoundary(wire.local, 1, small));
    // Created after the connection, so that memory taken while opening it is not counted.
    support::AllocationCounter allocations(small);
    connection.wire.send(fromHex("A09C01") + std::string(20000, 'w'));
    // The prefixes hold seven bits per byte, lowest first: 80 40 is 64 * 128 = 8192 and 81 40 is
    // 8193. The 20000 bytes above came in one piece and need no copy, 8192 fits without an
    // allocation, the first 8193 allocates, and the second reuses that block.
    for (auto const& [prefix, size] : {std::pair("8040", 8192), {"8140", 8193}, {"8140", 8193}}) {
        connection.wire.send(fromHex(prefix) + "x");
        connection.wire.send(std::string(size - 1, 'x'));
    }
    EXPECT_EQ(connection.user.take().size(), 4u);
    EXPECT_EQ(allocations.bytes(), 8193u);
}

TEST(LengthPrefix, WhatThePoolCannotHoldEndsTheLinkOrPreventsTheDriver) {
    Wire wire;
    EXPECT_FALSE(createReliableBoundary(wire.local, 100, smallPool()));

    DriverPtr const layer = createReliableBoundary(wire.local, 1, smallPool());
    // The lengths are 8 << 14 = 131072 and 4294967295, both beyond the pool. The "a" in front is
    // still delivered; the "b" behind is not, since the stream can't be followed past a message
    // that was not stored.
    for (char const* length : {"808008", "FFFFFFFF0F"}) {
        Wire::Connection connection = wire.open(layer);
        connection.wire.send(fromHex("0161"s + length + "0162"));
        EXPECT_EQ(connection.user.take(), Packets({"a"}));
        EXPECT_EQ(connection.user.disconnections(), 1);
    }
}

TEST(Checksum, PassesOnlyIntactPackets) {
    Wire wire;
    Wire::Connection connection = wire.open(createReliableContent(wire.local, 1, pool()));
    // The CRC-32 of "abc", high byte first, precedes the payload.
    std::string const good = fromHex("352441C2") + "abc";
    connection.user.send("abc");
    EXPECT_EQ(connection.wire.take(), Packets({good}));

    for (size_t bit = 0; bit < good.size() * 8; ++bit) {
        std::string spoilt = good;
        spoilt[bit / 8] ^= 1 << bit % 8;
        connection.wire.send(spoilt);
    }
    // The first two are too short for a checksum. Four zero bytes are a valid empty packet,
    // because the CRC-32 of nothing is 0.
    for (std::string const& packet : {""s, fromHex("000000"), fromHex("00000000"), good}) {
        connection.wire.send(packet);
    }
    EXPECT_EQ(connection.user.take(), Packets({"", "abc"}));
}

TEST(Signature, EveryFormPassesOnlyPacketsWithItsTag) {
    Wire wire;
    DriverPtr const layer = createSignature(wire.local, 1, "abc", pool());
    // The three forms must agree on the wire: the tag is the CRC-32 of the text "abc", which the
    // last form receives as a number.
    std::function<LinkPtr(LinkPtr const&)> const forms[] = {
        [&](LinkPtr const& lower) { return layer->asWrappingDriver()->wrap(lower); },
        [](LinkPtr const& lower) { return createLightweightSignature(lower, "abc", pool()); },
        [](LinkPtr const& lower) { return createLightweightSignature(lower, 0x352441C2, pool()); }};
    for (auto const& form : forms) {
        Local::Ends const ends = wire.local->createPair();
        Wire::Connection connection(form(ends.client), ends.server);
        connection.user.send("x");
        EXPECT_EQ(connection.wire.take(), Packets({fromHex("352441C2 78")}));
        // In turn: nothing, a truncated tag, the tag with its bytes reversed, the tag alone, and
        // the tag with a payload. Only the last two pass.
        for (char const* packet : {"", "352441", "C2412435 78", "352441C2", "352441C2 79"}) {
            connection.wire.send(fromHex(packet));
        }
        EXPECT_EQ(connection.user.take(), Packets({"", "y"}));

        LinkPtr const& upper = connection.user.link();
        ext::WrappingDriver& wrapper = *upper->driver().asWrappingDriver();
        EXPECT_EQ(wrapper.getWrappedDriver(), wire.local.get());
        EXPECT_EQ(wrapper.unwrap(upper), ends.client);
        EXPECT_FALSE(wrapper.wrap(ends.server)) << "there is no link left";
        EXPECT_EQ(describe(upper), describe(ends.client));
        upper->disconnect();
        EXPECT_EQ(ends.client->state(), LinkState::Disconnected);
        EXPECT_EQ(connection.user.disconnections(), 1);
    }
}

// Gives the preset answer whatever it is asked, and keeps the question so that a test can check
// which sizes the layer reported.
struct FixedPolicy final : FlushPolicy {
    Decision decide(uint32_t used, PacketChain const&, uint32_t framedSize) override {
        lastQuestion = {used, framedSize};
        return decision;
    }

    Decision decision = Decision::Append;
    std::pair<uint32_t, uint32_t> lastQuestion;
};

TEST(Packing, DoesWhatThePolicySaysAsFarAsTheBufferAllows) {
    std::string const first = fromHex("00000001") + "a", second = fromHex("00000002") + "bc";
    std::string const large = fromHex("00000008") + "12345678";
    // The buffer takes 11 bytes. A frame is a four-byte length and the payload, so first (5) and
    // second (6) fill it exactly, while large (12) can never enter it and goes out on its own
    // whatever the policy says. Decision{4} is none of the answers used above it; the new packet
    // is then dropped and the buffered one stays.
    struct Case {
        Decision decision;
        std::string frame;
        Packets sent; ///< the last is what a final flush finds
    } const cases[] = {
        {Decision::Append, second, {first + second}},
        {Decision::FlushThenAppend, second, {first, second}},
        {Decision::SendTogether, second, {first + second, ""}},
        {Decision::SendSeparately, second, {first, second, ""}},
        {Decision{4}, second, {first}},
        {Decision::Append, large, {first, large, ""}},
        {Decision::FlushThenAppend, large, {first, large, ""}},
    };
    Wire wire;
    FixedPolicy policy;
    DriverPtr const layer = createMultiMessage(wire.local, 1, 11, policy, pool());
    for (Case const& test : cases) {
        Wire::Connection connection = wire.open(layer);
        policy.decision = Decision::Append;
        connection.user.send("a");
        policy.decision = test.decision;
        // The layer adds the length itself, so only the payload is passed in.
        connection.user.send(test.frame.substr(4));
        EXPECT_EQ(policy.lastQuestion, std::pair(5u, static_cast<uint32_t>(test.frame.size())));
        // Forces out what is still buffered, as an empty packet if there is nothing. "stale"
        // itself stays behind and must not appear on the next connection.
        policy.decision = Decision::FlushThenAppend;
        connection.user.send("stale");
        EXPECT_EQ(connection.wire.take(), test.sent);
    }
}

TEST(Packing, UnpacksUpToTheFirstFrameThatDoesNotFit) {
    Wire wire;
    FixedPolicy policy;
    Wire::Connection connection = wire.open(createMultiMessage(wire.local, 1, 0, policy, pool()));
    // The second packet holds "a", an empty frame and "bc". The third ends in two bytes that are
    // too few for a length. In the last, the first length exceeds the packet, so the sound frame
    // behind it is given up too.
    for (char const* packet :
         {"", "00000001 61 00000000 00000002 6263", "00000001 64 0000", "FFFFFFFF 00000001 65"}) {
        connection.wire.send(fromHex(packet));
    }
    EXPECT_EQ(connection.user.take(), Packets({"a", "", "bc", "d"}));
}

/// Answers what it hears, and leaves a link that has ended.
struct Answerer final : IncomingPacketsProcessor {
    void onIncomingPackets(LinkPtr const& link, cstl::Bytes bytes) override {
        // Set before sending, because the send is expected to block.
        isAnswering = true;
        link->send(bytes);
    }

    void onLinkDisconnected(LinkPtr const& link) override {
        // Leaves from inside the notification; hasLeft follows only when the removal has returned,
        // so a deadlock there shows as a timeout.
        link->removeProcessor(this);
        hasLeft = true;
    }

    std::atomic<bool> isAnswering = false;
    std::atomic<bool> hasLeft = false;
};

TEST(SendingUnderALock, LetsAProcessorLeaveWhileItsAnswerWaitsForTheSendThatFails) {
    FixedPolicy policy;
    policy.decision = Decision::SendSeparately;
    struct Case {
        std::function<LinkPtr(DriverPtr const&, LinkPtr const&)> wrap;
        std::string packet; ///< behind its length
    } const cases[] = {
        {[&](DriverPtr const& driver, LinkPtr const& lower) {
             return createMultiMessage(driver, 1, 0, policy, pool())->asWrappingDriver()->wrap(lower);
         },
         fromHex("05 00000001 61")},
        {[](DriverPtr const&, LinkPtr const& lower) {
             return createSlaveReliableDelivery(lower, 0, pool()).master;
         },
         fromHex("06 00000000 00 61")},
    };
    // At 64 MiB, far more than the sockets buffer, the send blocks because the peer never reads.
    std::string const huge(64 << 20, 'x');
    for (Case const& test : cases) {
        support::ClosedPort const listener;
        ASSERT_TRUE(socketApi::listen(listener.socket(), 1));
        DriverPtr const driver =
            wrapForCapabilities(createPosixTcpClient(true, 1, 0, 0, true, pool()), kCapBoundaries, 1, pool());
        LinkPtr const link =
            test.wrap(driver, driver->asIPv4Driver()->connect(loopbackAddress, listener.number()));
        int const peer = socketApi::accept(listener.socket());

        Answerer answerer;
        link->addProcessor(&answerer);
        std::jthread const sender([&] { link->send(cstl::asBytes(huge)); });
        // Once bytes arrive, the sender is inside its send. Only then may the peer's packet go
        // out, so that the answer finds the link busy and has to wait.
        pollfd arrival{peer, POLLIN, 0};
        ASSERT_EQ(::poll(&arrival, 1, -1), 1);
        ASSERT_EQ(::write(peer, test.packet.data(), test.packet.size()), std::ssize(test.packet));
        ASSERT_TRUE(waitUntil([&] { return answerer.isAnswering.load(); }));
        // Closing with unread data makes the blocked send fail, which ends the link while the
        // answer may still be waiting.
        socketApi::socketclose(peer);
        EXPECT_TRUE(waitUntil([&] { return answerer.hasLeft.load(); }));
    }
}

TEST(Statistics, ClassifiesPacketsAndDeliversThemAll) {
    Wire wire;
    cstl::RefPtr<Statistics> const layer = createStatistics(wire.local, 1, pool());
    for (uint32_t const round : {1, 2}) {
        Wire::Connection connection = wire.open(layer);
        Packets const payloads{"abc", "", "lost", "late", "fifth"};
        for (std::string const& payload : payloads) {
            connection.user.send(payload);
        }
        Packets const sent = connection.wire.take();
        // An eight-byte header: a checksum, one bit away from the plain CRC-32 of "abc", and the
        // sequence number, which starts at 1 on each connection.
        EXPECT_EQ(sent[0], fromHex("352441C3 00000001") + "abc");
        // Packets 1 and 2 arrive in order, then 5 leaves a gap of two, 4 comes late and 5 comes
        // again. The altered copy of packet 1 is delivered despite its wrong checksum; the seven
        // characters are shorter than a header and are not.
        for (std::string const& packet :
             {sent[0], sent[1], sent[4], sent[3], sent[4], sent[0] + "!!!!", "1234567"s}) {
            connection.wire.send(packet);
        }
        EXPECT_EQ(connection.user.take(), Packets({"abc", "", "fifth", "late", "fifth", "abc!!!!"}));

        Statistics::Counters const& is = layer->counters();
        using Counts = std::vector<uint32_t>;
        // Counters add up over connections, hence the factor. The late packet stays among the two
        // lost ones, and only one of the last two packets counts as corrupt. Sent bytes are
        // payload only: 3 + 0 + 4 + 4 + 5 = 16.
        EXPECT_EQ(Counts({is.sentPackets, is.receivedPackets, is.lostPackets, is.latePackets,
                          is.duplicatePackets, is.corruptPackets}),
                  Counts({5 * round, 3 * round, 2 * round, round, round, round}));
        EXPECT_EQ(Counts({is.sentBytes, is.receivedBytes, is.lateBytes, is.duplicateBytes, is.corruptBytes}),
                  Counts({16 * round, 8 * round, 4 * round, 5 * round, 7 * round}));
    }
}

} // namespace
} // namespace net::test
