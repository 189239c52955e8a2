/*
 * Checks a receive queue laid over one end of a local link pair. Packets sent at the server end
 * wait until the owner calls update() on the queue's driver or drops the last reference to the
 * link. The fixture's recorder plays the remote side; sending towards it needs no update.
 */
#include "net/core/drivers/LightweightSyncRcv.h"
#include "tests/net/NetTest.h"
#include "tests/support/memory/PoolBalance.h"

namespace net::test {
namespace {

struct SyncReceive : testing::Test {
    Wire wire;
    Local::Ends ends = wire.local->createPair();
    PacketRecorder peer{ends.server};
};

TEST_F(SyncReceive, EveryFormDeliversOnlyInUpdateAndOnlyOnce) {
    alignas(16) std::byte memory[8192];
    for (LinkPtr const& link :
         {createLightweightSyncRcv(ends.client, 8192), createLightweightSyncRcv(ends.client, pool()),
          createLightweightSyncRcv(ends.client, memory, sizeof(memory))}) {
        // The braced list builds its three links before the first pass. Updating while no recorder
        // is attached keeps anything already queued out of user's record.
        link->driver().update();
        // The callback updates again in the middle of a delivery, and this nested call must not
        // deliver a packet twice.
        PacketRecorder user(link, [](LinkPtr const& own, auto&) { own->driver().update(); });
        EXPECT_EQ(link->driver().capabilities(), 31u);
        std::jthread([&] {
            for (char const* packet : {"a", "", "b"}) {
                peer.send(packet);
            }
        }).join();
        user.send("out");
        EXPECT_EQ(peer.take(), Packets({"out"}));
        EXPECT_EQ(user.packets(), Packets());
        link->driver().update();
        link->driver().update();
        EXPECT_EQ(user.take(), Packets({"a", "", "b"}));
    }
}

TEST_F(SyncReceive, AnOverflowDisconnectsButKeepsWhatWasQueued) {
    EXPECT_FALSE(createLightweightSyncRcv(ends.client, 64));
    PacketRecorder user(createLightweightSyncRcv(ends.client, 4096));
    LogCapture log;
    // "kept" already takes room in the 4096 bytes, so the 4096-byte packet cannot fit beside it.
    // The overflow ends the link and "late" is lost, yet the next update still hands over "kept".
    for (std::string const& packet : {"kept"s, std::string(4096, 'x'), "late"s}) {
        peer.send(packet);
    }
    user.link()->driver().update();
    EXPECT_EQ(user.take(), Packets({"kept"}));
    EXPECT_EQ(user.disconnections(), 1);
    EXPECT_EQ(log.count("disconnecting due incoming buffer overflow"), 1u);
}

TEST_F(SyncReceive, TheLastReleaseDeliversTheRestAndFreesEverything) {
    struct Counter : IncomingPacketsProcessor {
        void onIncomingPackets(LinkPtr const& link, cstl::Bytes bytes) override {
            ++count;
            link->send(bytes);
        }
        int count = 0;
    } counter;
    ends.server->removeProcessor(&peer);
    support::PoolBalance balance;
    LinkPtr link = createLightweightSyncRcv(ends.client, 4096);
    link->addProcessor(&counter);
    peer.send("one");
    peer.send("two");
    // No update() has run, so both packets are still queued and the release itself has to deliver
    // them. "three" then finds no receiver.
    link.reset();
    peer.send("three");
    EXPECT_EQ(counter.count, 2);
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}

} // namespace
} // namespace net::test
