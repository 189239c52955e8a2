/*
 * Exercises in-process loopback links and the layers put on top of them: who is called for a
 * packet, a disconnection or an incoming link, and what is refused when room runs out. The
 * loopback delivers inside the sender's call, so expectations can stand right after a send with no
 * waiting. Hook runs a test's lambda wherever a processor is called, and sendParts sends one
 * packet in three pieces.
 */
#include "net/core/drivers/MultiMessage.h"
#include "net/core/drivers/PosixTcp.h"
#include "net/core/drivers/PosixUdp.h"
#include "net/core/drivers/Signature.h"
#include "net/core/drivers/SlaveReliableDelivery.h"
#include "tests/net/NetTest.h"
#include "tests/support/memory/PoolBalance.h"
#include "thread/CountedCondition.h"

namespace net::test {
namespace {

/// Runs a function for whatever it is told.
struct Hook final : IncomingPacketsProcessor, IncomingLinksProcessor {
    void onIncomingPackets(LinkPtr const&, cstl::Bytes) override { action(); }
    void onLinkDisconnected(LinkPtr const&) override { action(); }
    void onIncomingLink(IncomingLinksSource*, LinkPtr const&) override { action(); }

    std::function<void()> action;
};

// The chain lives on this stack frame, so the driver has to be done with it when send() returns.
// The middle part heads the packet, with `after` behind it and `before` in front: "aa", "bb", "cc"
// arrive as "aabbcc".
void sendParts(LinkPtr const& link, std::string_view first, std::string_view second, std::string_view third) {
    PacketChain const before{cstl::asBytes(first)}, after{cstl::asBytes(third)};
    SendTargetList target{link.get()};
    link->driver().send(&target, {cstl::asBytes(second), &after, &before});
}

TEST(Processors, AreCalledInListOrderAndANinthIsRefused) {
    Wire wire;
    Local::Ends const ends = wire.local->createPair();
    std::string order;
    Hook hooks[9];
    LogCapture log;
    for (int i = 0; i < 9; ++i) {
        hooks[i].action = [&order, i] { order += std::to_string(i); };
        EXPECT_EQ(ends.server->addProcessor(&hooks[i]), i < 8);
        EXPECT_EQ(wire.local->addProcessor(&hooks[i]), i < 8);
    }
    EXPECT_EQ(log.texts(ovs::MSG_ERROR).size(), 2u);
    // These layers need a place in the link's full list themselves, so they cannot be made and an
    // empty link comes back.
    EXPECT_FALSE(createLightweightSignature(ends.server, "no room", pool()));
    EXPECT_FALSE(createSlaveReliableDelivery(ends.server, 8, pool()).slave);
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "failed to allocate slave link"));

    // The last processor moves into the gap: 0 1 2 3 4 5 6 7 becomes 0 1 7 3 4 5 6, which is then
    // the order of the calls.
    ends.server->removeProcessor(&hooks[2]);
    ends.client->send({});
    EXPECT_EQ(order, "0173456");
}

TEST(Processors, OneRemovedByAnEarlierOneIsNotCalled) {
    Wire wire;
    Local::Ends const ends = wire.local->createPair();
    Hook remover, removed;
    // Stands before `removed` in both lists, so it has taken it out by the time its turn would
    // come, whichever of the three events is running.
    remover.action = [&] {
        ends.server->removeProcessor(&removed);
        wire.local->removeProcessor(&removed);
    };
    removed.action = [] { ADD_FAILURE(); };
    ends.server->addProcessor(&remover);
    wire.local->addProcessor(&remover);

    std::function<void()> const events[] = {
        [&] { ends.client->send({}); }, [&] { ends.client->disconnect(); }, [&] { wire.local->connect(""); }};
    for (auto const& event : events) {
        ends.server->addProcessor(&removed);
        wire.local->addProcessor(&removed);
        event();
    }
}

TEST(Processors, RemovalWaitsForACallOnAnotherThreadEvenOneThatRemovedItself) {
    Local::Ends const ends = createLocal(1, 0, pool())->createPair();
    thread::CountedCondition entered, removalReturned;
    std::atomic<bool> hasReturned = false;
    Hook hook;
    // Taking itself out from inside its own call must not wait for that call, which would block
    // for good. The main thread's removal finds the hook already off the list and must wait all
    // the same; if it came back early, removalReturned would be posted and the timed wait would
    // succeed.
    hook.action = [&] {
        ends.server->removeProcessor(&hook);
        entered.post();
        EXPECT_FALSE(removalReturned.timedWait(50'000));
        hasReturned = true;
    };
    ends.server->addProcessor(&hook);
    // Declared last, so it is joined before the hook and the conditions it uses are destroyed.
    std::jthread const other([&] { ends.client->disconnect(); });
    entered.wait();
    ends.server->removeProcessor(&hook);
    EXPECT_TRUE(hasReturned);
    removalReturned.post();
}

TEST(Loopback, APairIsFreeAgainOnlyWhenBothEndsAreReleased) {
    cstl::RefPtr<Local> const local = createLocal(1, 0, pool());
    EXPECT_FALSE(local->connect("nobody listens"));

    LinkAcceptor acceptor(local);
    LinkPtr client = local->connect("");
    ASSERT_TRUE(client);
    // The text has 22 characters and needs one more byte for its end, so 23 is the smallest size
    // that works.
    EXPECT_EQ(describe(client, 23), "net-core-drivers-local");
    EXPECT_EQ(describe(client, 22), "refused");
    // The only pair is given back in steps: server end released, client end disconnected, client
    // end released. Just the last one makes room.
    acceptor.take().reset();
    client->disconnect();
    EXPECT_FALSE(local->connect(""));
    client.reset();
    EXPECT_TRUE(local->connect(""));
}

TEST(Loopback, ADisconnectionReachesBothEndsOnce) {
    Local::Ends const ends = createLocal(1, 0, pool())->createPair();
    PacketRecorder client(ends.client), server(ends.server);
    // The first call decides the states: its own end becomes Disconnected and the peer Broken. The
    // two later calls change and report nothing.
    for (LinkPtr const& end : {ends.client, ends.client, ends.server}) {
        end->disconnect();
    }
    client.send("lost");
    server.send("lost");
    EXPECT_EQ(ends.client->state(), LinkState::Disconnected);
    EXPECT_EQ(ends.server->state(), LinkState::Broken);
    for (PacketRecorder const* end : {&client, &server}) {
        EXPECT_EQ(end->disconnections(), 1);
        EXPECT_EQ(end->packets(), Packets());
    }
}

TEST(Loopback, GathersPartsEvenFromInsideADeliveryAndDropsWhatDoesNotFit) {
    Local::Ends const ends = createLocal(1, 6, pool())->createPair();
    PacketRecorder client(ends.client);
    // Replies while "aabbcc" is still being delivered. `afterReply` is called next on the same
    // link and must still see that packet whole, which fails if the reply is gathered in the
    // memory being read.
    PacketRecorder replier(ends.server,
                           [](LinkPtr const& link, auto&) { sendParts(link, "xx", "yy", "zz"); });
    PacketRecorder afterReply(ends.server);
    LogCapture log;
    sendParts(ends.client, "aa", "bb", "cc");
    // 2 + 2 + 3 = 7 bytes against a limit of 6: logged and dropped, so there is no second reply
    // either.
    sendParts(ends.client, "aa", "bb", "ccc");
    EXPECT_EQ(afterReply.take(), Packets({"aabbcc"}));
    EXPECT_EQ(client.take(), Packets({"xxyyzz"}));
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "7 bytes"));
}

TEST(Loopback, TwoThreadsMayDriveLayersThatLockWhileTheirProcessorsAnswer) {
    struct SendAtOnce final : FlushPolicy {
        Decision decide(uint32_t, PacketChain const&, uint32_t) override { return Decision::SendTogether; }
    } policy;
    Wire wire;
    DriverPtr const packing = createMultiMessage(wire.local, 2, 0, policy, pool());
    std::function<LinkPtr(LinkPtr const&)> const layers[] = {
        [&](LinkPtr const& end) { return packing->asWrappingDriver()->wrap(end); },
        [](LinkPtr const& end) {
            return createSlaveReliableDelivery(createLightweightSignature(end, "tag", pool()), 8, pool())
                .master;
        }};
    auto const answer = [](LinkPtr const& link, std::string const& packet) {
        // Answers get no answer, or the two sides would go on for ever. Yielding in the middle of
        // a delivery lets the other thread enter from the opposite end, where locks taken in
        // opposite order would deadlock.
        if (packet == "question") {
            std::this_thread::yield();
            echo(link, "answer");
        }
    };
    constexpr size_t questionCount = 200;
    auto const ask = [](PacketRecorder const* side) {
        for (size_t i = 0; i < questionCount; ++i) {
            side->send("question");
        }
    };
    for (auto const& layer : layers) {
        Local::Ends const ends = wire.local->createPair();
        PacketRecorder const client(layer(ends.client), answer), server(layer(ends.server), answer);
        std::thread other(ask, &client);
        ask(&server);
        other.join();
        // Each side gets 200 questions from its peer and 200 answers to its own.
        EXPECT_EQ(client.packets().size(), 2 * questionCount);
        EXPECT_EQ(server.packets().size(), 2 * questionCount);
    }
}

TEST(Layers, WrapIncomingLinksOnlyWhileSomebodyListensAndThereIsRoom) {
    support::PoolBalance balance;
    {
        Wire wire;
        DriverPtr const layer = createSignature(wire.local, 1, "tag", pool());
        Hook refuser;
        // Listens but does not take the link, so a refused attempt has to give its wrapper back.
        // One leaked wrapper would fill the layer's single place and make the acceptor's first
        // connect fail.
        refuser.action = [] {};
        layer->asLinksEmittingDriver()->getIncomingLinksSource()->addProcessor(&refuser);
        for (int i = 0; i < 10; ++i) {
            EXPECT_FALSE(wire.local->connect(""));
        }
        {
            LinkAcceptor acceptor(layer);
            EXPECT_TRUE(wire.local->connect(""));
            EXPECT_FALSE(wire.local->connect(""));
        }
        EXPECT_FALSE(wire.local->connect(""));
    }
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}

TEST(Layers, MirrorTheLowerLinkAndDriver) {
    Wire wire;
    DriverPtr const layer = createSignature(wire.local, 2, "tag", pool());
    ext::WrappingDriver& wrapper = *layer->asWrappingDriver();
    EXPECT_TRUE(layer->asStringAddressableDriver());
    EXPECT_FALSE(layer->asIPv4Driver() || layer->asBroadcastDriver());

    Wire::Connection connection = wire.open(layer);
    LinkPtr const lower = wrapper.unwrap(connection.user.link());
    EXPECT_EQ(&lower->driver(), wrapper.getWrappedDriver());
    EXPECT_FALSE(wrapper.unwrap(lower));
    EXPECT_EQ(describe(connection.user.link()), describe(lower));

    // The peer goes first, so the user's own disconnect() comes too late to change the state or to
    // be reported again.
    connection.wire.link()->disconnect();
    connection.user.link()->disconnect();
    EXPECT_EQ(connection.user.link()->state(), LinkState::Broken);
    EXPECT_EQ(connection.user.disconnections(), 1);
    EXPECT_EQ(wrapper.wrap(lower)->state(), LinkState::Broken);
}

TEST(Layers, OnlyTheMissingCapabilitiesAreStacked) {
    DriverPtr const tcp = createPosixTcpClient(true, 1, 0, 0, false, pool());
    DriverPtr const udp = createPosixUdp(false, 1, 0, 0, pool());
    for (auto const& [lower, capabilities] : {std::pair(tcp, 15u), std::pair(udp, 19u)}) {
        DriverPtr const stacked = wrapForCapabilities(lower, kCapBoundaries | kCapIntegrity, 1, pool());
        EXPECT_EQ(stacked->capabilities(), capabilities);
        // The wrapped driver is `lower` itself, which shows that a single layer was added although
        // two capabilities were asked for.
        EXPECT_EQ(stacked->asWrappingDriver()->getWrappedDriver(), lower.get());
        EXPECT_EQ(wrapForCapabilities(lower, 0, 1, pool()), lower);
    }
    EXPECT_FALSE(wrapForCapabilities(nullptr, kCapBoundaries, 1, pool()));
}

} // namespace
} // namespace net::test
