/*
 * Checks how a client estimates a server's clock from request and answer times, and how the server
 * handles its links. SyncCore gathers samples; the client feeds it from answers that arrive over a
 * local link pair, and the server stamps them. The tests share localTime, a clock that moves only
 * when told to, which makes the estimates exact. The fixture resets it for each test.
 */
#include "net/time/SynchronizerClient.h"
#include "net/time/SynchronizerServer.h"
#include "tests/net/NetTest.h"

#include <future>

namespace net::test {
namespace {

using time::SyncCore;

int64_t localTime = 0;

int64_t localClock() {
    return localTime;
}

struct TimeSync : testing::Test {
    TimeSync() { localTime = 1'000'000; }

    static void addSamples(SyncCore& core, int count, uint32_t roundTrip, int64_t offset) {
        for (int i = 0; i < count; ++i) {
            // The remote time is placed at the middle of the round trip plus the offset, so the
            // sample's clock difference is exactly offset.
            core.addSample(localTime - roundTrip, localTime, localTime - roundTrip / 2 + offset);
        }
    }

    Local::Ends ends = createLocal(1, 0, pool())->createPair();
};

TEST_F(TimeSync, TheEstimateRestsOnTheTenFastestSamples) {
    SyncCore core(30, localClock);
    EXPECT_EQ(core.now(), 0u);
    addSamples(core, 1, 500, -9000);
    EXPECT_EQ(core.precision(), 500u);
    EXPECT_EQ(core.now(), localTime - 9000u);

    addSamples(core, 1, 100, 1000);
    // The first sample stands in for those still lacking among the ten: (9 * -9000 + 1000) / 10 =
    // -8000.
    EXPECT_EQ(core.now(), localTime - 8000u);
    addSamples(core, 9, 100, 2000);
    addSamples(core, 20, 500, 777'777);
    EXPECT_EQ(core.precision(), 100u);
    // The ten fast samples alone count: (1000 + 9 * 2000) / 10 = 1900. The twenty slow ones fill
    // the history of 30 without touching the result.
    EXPECT_EQ(core.now(), localTime + 1900u);

    // This one pushes the oldest fast sample out, and of the equally slow ones the newest steps in.
    addSamples(core, 1, 500, 12'000);
    EXPECT_EQ(core.precision(), 500u);
    // Nine fast samples and the newest slow one remain: (9 * 2000 + 12000) / 10 = 3000. The
    // slowest of the ten sets the precision.
    EXPECT_EQ(core.now(), localTime + 3000u);
}

TEST_F(TimeSync, TheClockStandsStillRatherThanRunBackwards) {
    SyncCore core(0, localClock);
    addSamples(core, 1, 100, 5000);
    uint64_t const before = core.now();
    addSamples(core, 1, 100, 2000);
    // The estimate is now 1,004,999, one short of the 1,005,000 already reported, so the old value
    // is repeated. Two ticks later it is 1,005,001 and the clock moves again.
    localTime += 2999;
    EXPECT_EQ(core.now(), before);
    localTime += 2;
    EXPECT_EQ(core.now(), before + 1);
}

TEST_F(TimeSync, TheDumpListsTheNewestSampleFirst) {
    SyncCore core(2, localClock);
    addSamples(core, 1, 100, -5);
    addSamples(core, 1, 40, 9);
    LogCapture log;
    core.dump();
    // With two samples the difference is their mean, (-5 + 9) / 2 = 2, and the precision is the
    // slower round trip.
    EXPECT_THAT(log.texts(), testing::IsSupersetOf({"Gained precision  : 100", "Time delta        : 2",
                                                    "Now reported time : 1000002"}));
    EXPECT_EQ(log.texts().at(14), "[    0]: RTT:         40; Delta:                     +9; LOW_RTT");
    EXPECT_EQ(log.texts().at(15), "[    1]: RTT:        100; Delta:                     -5; LOW_RTT");
}

TEST_F(TimeSync, AClientFollowsItsServerWithOneRequestAnInterval) {
    PacketRecorder requests(ends.server), answers(ends.client);
    // Reading the server's clock moves local time on by 100, which becomes the round trip. Taking
    // off 50 puts the answer at its middle, so the estimated difference is exactly 0x10'0000'0000.
    time::SynchronizerServer server(1, [] { return (localTime += 100) + 0x10'0000'0000 - 50; });
    server.addLink(ends.server);
    time::SynchronizerClient client(ends.client, 5, localClock);
    EXPECT_FALSE(client.isSynchronised());

    client.update(1000);
    client.update(1000);
    EXPECT_EQ(requests.take(), Packets({fromHex("40420F0000000000")}));
    // The answer repeats the request's 8 bytes, here 1,000,000 with the lowest byte first, and
    // appends the server's time with the highest byte first.
    EXPECT_EQ(answers.take(), Packets({fromHex("40420F0000000000 00000010000F4272")}));
    EXPECT_EQ(client.lastRoundTrip(), 100u);
    EXPECT_EQ(client.now(), static_cast<uint64_t>(localTime + 0x10'0000'0000));
    // Together with the 100 of the round trip this makes 1000 since the first request, so the next
    // one is due.
    localTime += 900;
    client.update(1000);
    EXPECT_EQ(requests.take().size(), 1u);
}

TEST_F(TimeSync, ALinkMayBeRemovedInsideAnAnswerThatAnotherRemovalWaitsFor) {
    std::string const request = "12345678";
    time::SynchronizerServer server(1);
    std::future<void> removal;
    bool isAnswered = false;
    PacketRecorder const client(ends.client, [&](LinkPtr const&, std::string const&) {
        isAnswered = true;
        if (removal.valid()) {
            return;
        }
        removal = std::async(std::launch::async, [&] { server.removeAllLinks(); });
        // Requests go on from inside the answer until one gets no reply, which shows that the
        // other thread has begun removing the link. Nested answers only set the flag and return.
        while (std::exchange(isAnswered, false)) {
            echo(ends.client, request);
        }
        // The other removal may be waiting for this very answer to end, so waiting for it in turn
        // would block both threads.
        server.removeLink(ends.server);
    });
    server.addLink(ends.server);
    client.send(request);
    removal.get();
}

TEST_F(TimeSync, ShortPacketsAndLinksThatAreNotServedGetNoAnswer) {
    PacketRecorder answers(ends.client);
    time::SynchronizerClient client(ends.client, 5);
    {
        // A server with room for 0 links takes none, so only the other one could answer.
        time::SynchronizerServer server(1), full(0);
        full.addLink(ends.server);
        server.addLink(ends.server);
        answers.send("1234567");
        server.removeLink(ends.server);
        client.sendRequest();
        // The link is still registered when the block ends, so the server's destructor has to
        // detach from it before the next request.
        server.addLink(ends.server);
    }
    client.sendRequest();
    EXPECT_EQ(answers.take(), Packets());
    // An answer has 16 bytes; one byte less must not count as a sample.
    ends.server->send(cstl::asBytes("123456789012345"));
    EXPECT_FALSE(client.isSynchronised());
}

} // namespace
} // namespace net::test
