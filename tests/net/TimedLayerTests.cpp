/*
 * Checks two layers that depend on time: one limits what a link may send, the other sends
 * keep-alives and ends silent links. Both read manualClock, so a test moves time by adding to
 * microseconds and then sends or updates to see the effect. The fixtures look at the wire below a
 * layer as well as at its user above, which shows header bytes and keep-alives that the user never
 * sees.
 */
#include "net/core/drivers/OutTrafficShaper.h"
#include "net/core/drivers/PosixTcp.h"
#include "net/core/drivers/Timeout.h"
#include "tests/net/NetTest.h"
#include "tests/support/links/ClosedPort.h"

#include <future>

namespace net::test {
namespace {

// Atomic because a timeout layer running its own thread reads the clock while the test moves it.
std::atomic<int64_t> microseconds = 0;

int64_t manualClock() {
    return microseconds;
}

TEST(Shaper, ALinkRestsForItsShareOfTheRate) {
    struct Case {
        uint32_t rate;
        bool hasSecondLink;
        size_t size;
        int64_t rest;
    } const cases[] = {
        {1000, false, 100, 100'000}, {1000, true, 100, 200'000}, {1000, false, 5000, 5'000'000},
        {1, true, 3, 3'000'000},     {0, false, 3, 3'000'000},
    };
    for (Case const& test : cases) {
        Wire wire;
        DriverPtr const layer = createOutTrafficShaper(wire.local, 2, test.rate, pool(), manualClock);
        EXPECT_EQ(layer->capabilities(), 7u);
        // The second round shows that a new link does not inherit its slot's rest.
        for (int round = 0; round < 2; ++round) {
            Wire::Connection connection = wire.open(layer), other = wire.open(layer);
            if (!test.hasSecondLink) {
                // A closed link no longer takes a share, so the other one gets the full rate
                // again.
                other.wire.link()->disconnect();
            }
            std::string const message(test.size, 'm');
            connection.user.send(message);
            // One microsecond before the rest ends a packet is still dropped, not held back for
            // later. Incoming packets are not limited.
            microseconds += test.rest - 1;
            connection.user.send("early");
            connection.wire.send("incoming");
            ++microseconds;
            connection.user.send("in time");
            EXPECT_EQ(connection.wire.take(), Packets({message, "in time"})) << test.rest;
            EXPECT_EQ(connection.user.take(), Packets({"incoming"}));
        }
    }
}

struct TimeoutTest : testing::Test {
    /// Just before milliseconds overflow 32 bits.
    TimeoutTest() { microseconds = (int64_t{UINT32_MAX} - 150) * 1000; }

    DriverPtr create(Timeout::Params const& params) {
        return createTimeout(wire.local, 2, params, pool(), manualClock);
    }

    static void updateAfter(int64_t milliseconds, DriverPtr const& layer) {
        microseconds += milliseconds * 1000;
        layer->update();
    }

    Wire wire;
    std::string const keepAlive = fromHex("A0");
};

TEST_F(TimeoutTest, KeepsAnIdleLinkAliveAndEndsASilentOne) {
    DriverPtr const layer = create({.silenceTimeoutMs = 1000, .keepAliveIntervalMs = 100});
    Wire::Connection connection = wire.open(layer);
    updateAfter(99, layer);
    connection.user.send("x");
    // These two steps total 198 ms and so cross the 32-bit overflow, 150 ms after the start. Only
    // 99 ms have passed since "x" went out, so no keep-alive is due yet.
    updateAfter(99, layer);
    EXPECT_EQ(connection.wire.take(), Packets({fromHex("A1 78")}));
    updateAfter(1, layer);
    EXPECT_EQ(connection.wire.take(), Packets({keepAlive}));

    connection.wire.send(keepAlive);
    // Silence of exactly 1000 ms since the last packet is still allowed; the 7 ms added below end
    // the link.
    updateAfter(1000, layer);
    EXPECT_TRUE(connection.user.link()->isOpen());
    LogCapture log;
    updateAfter(7, layer);
    EXPECT_EQ(connection.user.disconnections(), 1);
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, " delta time=7, disconnecting"));
}

TEST_F(TimeoutTest, ReadsTheHeaderByte) {
    Wire::Connection connection = wire.open(create({}));
    // The lowest bit of the header marks a payload and the next one asks for an answer. So "A0 78"
    // delivers nothing, "A1" delivers an empty packet, and "A3 79" delivers "y" and brings back
    // the single keep-alive. A packet without a header is dropped.
    for (char const* packet : {"", "A0 78", "A1", "A3 79"}) {
        connection.wire.send(fromHex(packet));
    }
    EXPECT_EQ(connection.user.take(), Packets({"", "y"}));
    EXPECT_EQ(connection.wire.take(), Packets({keepAlive}));
}

TEST_F(TimeoutTest, AsksOnlyUnheardPeersForAnAnswerAndSparesTheHeardOnes) {
    DriverPtr const layer = create({UINT32_MAX, 10, 50, true});
    Wire::Connection heard = wire.open(layer), unheard = wire.open(layer);
    microseconds += 50'000;
    heard.wire.send(keepAlive);
    // One send reaches both links, yet the header differs: it is chosen for each target by whether
    // its peer was heard within the 50 ms window.
    SendTargetList second{heard.user.link().get()}, first{unheard.user.link().get(), &second};
    layer->send(&first, {cstl::asBytes("x")});
    updateAfter(10, layer);
    // The heard peer gets neither the request bit nor a keep-alive, although the interval of 10 ms
    // has passed for both.
    EXPECT_EQ(heard.wire.take(), Packets({fromHex("A1 78")}));
    EXPECT_EQ(unheard.wire.take(), Packets({fromHex("A3 78"), fromHex("A2")}));
}

TEST_F(TimeoutTest, IdleLinksLiveOnAlthoughEachSideSparesThePeerThatItHears) {
    // The second window is longer than the silence limit of 1000 ms. If each side spared the other
    // for that long, both would fall silent and time out during the 3500 ms simulated here.
    for (uint32_t heardWindowMs : {300, 5000}) {
        Timeout::Params const params{1000, 100, heardWindowMs, true};
        DriverPtr const layers[] = {create(params), create(params)};
        Local::Ends const ends = wire.local->createPair();
        LinkPtr const links[] = {layers[0]->asWrappingDriver()->wrap(ends.client),
                                 layers[1]->asWrappingDriver()->wrap(ends.server)};
        for (int step = 0; step < 50; ++step) {
            updateAfter(70, layers[step % 2]);
        }
        EXPECT_TRUE(links[0]->isOpen() && links[1]->isOpen()) << heardWindowMs;
    }
}

TEST_F(TimeoutTest, APeerThatReadsSlowlyOrNotAtAllKeepsNoKeepAliveFromTheOthers) {
    DriverPtr const layer = createTimeout(createPosixTcpServer(true, 2, 0, 0, true, pool()), 2,
                                          Timeout::Params{UINT32_MAX, 10}, pool(), manualClock);
    LinkAcceptor acceptor(layer);
    std::optional<support::ClosedPort> deaf(std::in_place);
    support::ClosedPort const healthy;
    ASSERT_TRUE(socketApi::connect(deaf->socket(), {loopbackAddress, acceptor.port()}));
    std::unique_ptr<PacketRecorder> const first = acceptor.take();
    ASSERT_TRUE(socketApi::connect(healthy.socket(), {loopbackAddress, acceptor.port()}));
    std::unique_ptr<PacketRecorder> const second = acceptor.take();

    LogCapture log;
    auto const writing = std::async(std::launch::async, [&] { first->send(std::string(64 << 20, 'x')); });
    // Once the link cannot send at once, the large write is under way and stuck, so the next
    // update meets a busy link before it reaches the healthy one.
    ASSERT_TRUE(waitUntil([&] { return !first->link()->canSendAtOnce(); }));
    updateAfter(10, layer);
    std::byte packet{};
    EXPECT_TRUE(waitUntil([&] { return socketApi::receive(healthy.socket(), {&packet, 1}) == 1u; }));
    EXPECT_EQ(packet, std::byte{0xA0});
    std::vector<std::byte> buffer(1 << 16);
    // At most 500 * 65536 bytes, about 31 MiB, are read out of 64 MiB, so the write stays
    // unfinished throughout while the updates go on.
    for (int step = 0; step < 500; ++step) {
        socketApi::receive(deaf->socket(), buffer);
        updateAfter(10, layer);
    }
    EXPECT_EQ(log.count("error at sendmsg()"), 0u) << "it came only after the silent peer had been given up";
    // Closing the socket ends the pending write. Without this, the future from std::async would
    // wait for it in its destructor.
    deaf.reset();
}

TEST_F(TimeoutTest, WithoutHeadersKeepAlivesArePlainPackets) {
    DriverPtr const layer = createTimeout(wire.local, 1, 1000, pool(), manualClock);
    Wire::Connection connection = wire.open(layer);
    connection.user.send("x");
    // This form sends its keep-alive although the clock has not moved. With no header to tell it
    // apart, the same byte coming in is handed to the user as data.
    layer->update();
    connection.wire.send(keepAlive);
    EXPECT_EQ(connection.wire.take(), Packets({"x", keepAlive}));
    EXPECT_EQ(connection.user.take(), Packets({keepAlive}));
}

TEST_F(TimeoutTest, ItsThreadStopsAtOnceAndMayItselfEndTheDriver) {
    thread::ThreadParams const params(thread::Priority::current(), thread::StackSize(65536));
    // The driver is a temporary released at the end of this statement, so its thread has to wake
    // up and stop instead of sleeping through the longest interval.
    EXPECT_TRUE(createTimeout(wire.local, 1, {.keepAliveIntervalMs = UINT32_MAX}, params.priority,
                              params.stackSize, pool()));

    struct Dropper : IncomingPacketsProcessor {
        void onIncomingPackets(LinkPtr const&, cstl::Bytes) override {}
        // This drops the last reference from the layer's own thread, so the driver must be able to
        // end there without joining itself.
        void onLinkDisconnected(LinkPtr const&) override { link.reset(); }
        LinkPtr link;
    } dropper;
    dropper.link =
        Driver::create<Timeout>(pool(), wire.local, 1, Timeout::Params{20, 1}, true, params, manualClock)
            ->wrap(wire.local->createPair().client);
    dropper.link->addProcessor(&dropper);
    microseconds += 21'000;
    // The count falls to 1, the wire's own reference, only when the layer has let go of the driver
    // below it.
    EXPECT_TRUE(waitUntil([&] { return wire.local->getRefCount() == 1; }));
}

} // namespace
} // namespace net::test
