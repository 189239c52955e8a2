/*
 * Drives the HTTP send queue against real loopback servers that answer, refuse, stall or hang up.
 * The fixture owns the queue's single instance. A test adds requests, each with an event; after an
 * attempt the queue calls `onDone`, whose result either repeats the request or forgets it, and
 * destroying the queue abandons what is left. Requests and events belong to the test, so it has to
 * drain or destroy the queue before they go out of scope. The order of attempts is read from the
 * letters that servers note, and endless waiting is caught by limits on the number of attempts.
 */
#include "game/net/http/AsyncSendQueue.h"
#include "game/net/http/SyncRequest.h"
#include "game/net/proto/Service.h"
#include "net/core/drivers/PosixTcp.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/links/ClosedPort.h"
#include "tests/support/links/LinkAcceptor.h"
#include "tests/support/log/LogCapture.h"

#include <gtest/gtest.h>

#include <future>
#include <sys/socket.h>
#include <unistd.h>

using namespace net::http;
using namespace net::core;
using Outcome = AsyncRequest::Outcome;
using Next = AsyncRequestEvent::Next;

namespace {

// An event whose answer each test can choose. A reaction has to be set before the request is
// added, because the queue may call it at once from another thread.
class CountingEvent final : public AsyncRequestEvent {
public:
    Next onDone(bool) override {
        Next const next = reaction();
        // Raised only after the reaction, so inside a reaction it is the number of earlier calls:
        // 0 in the first. A thread that sees it rise knows that the reaction has returned.
        ++doneCount;
        return next;
    }
    void onAbandoned() override { ++abandonedCount; }

    std::function<Next()> reaction = [] { return Next::Forget; };
    std::atomic<int> doneCount = 0;
    std::atomic<int> abandonedCount = 0;
};

class SendQueue : public testing::Test {
protected:
    SendQueue() { AsyncSendQueue::createInstance(3u); }
    // Runs before `server` is destroyed, so the queue never outlives its peer. A test may already
    // have destroyed the instance, so this must also work without one.
    ~SendQueue() override { AsyncSendQueue::destroyInstance(); }

    static AsyncSendQueue& queue() { return *AsyncSendQueue::instance(); }
    Endpoint endpoint() const { return {"127.0.0.1", server.port(), "BugReport"}; }

    /// The next connection, once its request has begun to arrive.
    std::unique_ptr<support::PacketRecorder> accept() {
        auto client = server.take();
        // Callers read the first packet with `at(0)`, which would throw if nothing had arrived.
        EXPECT_TRUE(support::waitUntil([&] { return !client->packets().empty(); }));
        return client;
    }

    /// The body that the client makes of `answer`, or "FAILED".
    std::string exchange(std::string const& answer, bool thenClose) {
        SyncRequest request(endpoint(), {});
        // `sendAndWait` blocks, so it runs on its own thread while this one plays the server.
        auto isAnswered = std::async(std::launch::async, &SyncRequest::sendAndWait, &request);
        auto const client = accept();
        client->send(answer);
        if (thenClose) {
            // Without this the link stays open until the result is known, so the client has to
            // decide from the bytes alone.
            client->link()->disconnect();
        }
        return isAnswered.get() ? std::string(cstl::asText(request.body())) : "FAILED";
    }

    support::LinkAcceptor server{drivers::createPosixTcpServer(true, 8, 0, 0, true, getDefaultPool())};
};

// Only the status line: a case has to add its headers and the empty line that ends the head.
std::string const ok = "HTTP/1.0 200 OK\r\n";

/// Refuses every request, and takes so long that the one before is due again.
struct SlowRefusals {
    // One letter for each request received. It stands before `server`, whose callback writes to
    // it, so it is created earlier and destroyed later.
    std::string order;
    support::LinkAcceptor const server{drivers::createPosixTcpServer(true, 40, 0, 0, true, getDefaultPool()),
                                       [this](LinkPtr const& link, std::string const& packet) {
                                           // Takes the first letter of the path: "POST /a
                                           // HTTP/1.0" yields "a".
                                           order += packet.substr(std::string_view("POST /").size(), 1);
                                           std::this_thread::sleep_for(std::chrono::milliseconds(300));
                                           link->send(cstl::asBytes("HTTP/1.0 500 No\r\n\r\n"));
                                       }};
};

std::string headers(int count) {
    std::string lines;
    while (count-- > 0) {
        lines += "A: b\r\n";
    }
    return lines;
}

} // namespace

TEST_F(SendQueue, SendsOneRequestAtATime) {
    AsyncRequest first(endpoint(), cstl::asBytes("hello"));
    AsyncRequest second(endpoint(), {});
    CountingEvent event;
    queue().add(first, event);
    queue().add(second, event);

    auto const client = accept();
    EXPECT_EQ(client->take().at(0),
              "POST /BugReport HTTP/1.0\r\nHost: " + server.address() +
                  "\r\nContent-Type: application/x-data\r\nContent-Length: 5\r\n\r\nhello");
    // The second request is already queued, but must not connect while the first is unanswered.
    EXPECT_EQ(server.count(), 0u);
    client->send(ok + "Content-Length: 1\r\n\r\n1");
    // The stated length ends the answer, so it is the client that closes the link.
    EXPECT_TRUE(client->waitForDisconnection());

    auto const next = accept();
    // The first event was called before the second request went out.
    EXPECT_EQ(event.doneCount, 1);
    next->send(ok + "Content-Length: 1\r\n\r\n2");
    queue().waitAll();
    EXPECT_EQ(event.doneCount, 2);
    EXPECT_EQ(cstl::asText(second.body()), "2");
}

TEST_F(SendQueue, CarriesTheServicesProbeUnscrambled) {
    net::proto::Service service("127.0.0.1", server.port(), "game");
    auto isOnline = std::async(std::launch::async, &net::proto::Service::checkOnline, &service);
    auto const client = accept();
    // The body is a tag byte, the length 11 and the 11 letters, 13 bytes in all. The letters are a
    // separate string because "\x0B" followed by "c" would be read as one longer hex escape.
    EXPECT_TRUE(
        client->take().at(0).ends_with("Content-Length: 13\r\n\r\n\x0A\x0B" + std::string("checkOnline")));
    client->send(ok + "Content-Length: 0\r\n\r\n");
    EXPECT_TRUE(isOnline.get());
}

TEST_F(SendQueue, ABlockingCallGivesUpAfterItsAttempts) {
    support::ClosedPort const closed;
    net::proto::Service service("127.0.0.1", closed.number(), "game");
    service.setMaxAttempts(2);
    support::LogCapture log;
    // No one listens on the port, so both attempts fail at once, each with its own log line.
    EXPECT_FALSE(service.rpcProcCall(nullptr, "method"));
    EXPECT_EQ(log.count("Failed to create link to 127.0.0.1:"), 2u);
}

TEST_F(SendQueue, ABlockingCallEndsWithTheQueue) {
    SyncRequest request(endpoint(), {});
    auto isAnswered = std::async(std::launch::async, &SyncRequest::sendAndWait, &request);
    // Ensures that the request is on its way, and unanswered, when the queue is destroyed.
    auto const client = accept();
    AsyncSendQueue::destroyInstance();
    // The blocked caller must be woken with a failure; otherwise this would wait for ever.
    EXPECT_FALSE(isAnswered.get());
}

TEST_F(SendQueue, JudgesAnAnswerWithoutWaitingForTheLinkToClose) {
    // Bytes beyond the stated length are dropped. 200 header lines pass (199 fillers and the
    // length) and 201 don't. Endless heads must fail by their size, as the link stays open. The
    // bad lengths come with bodies that a lenient parser would accept: reading 0x10 as hex would
    // find its 16 bytes, and stopping at the "1" of 1e3 would find "a". 4294967296 would wrap to 0
    // in 32 bits and pass for an empty body.
    std::pair<std::string, std::string> const cases[] = {
        {ok + "Content-Length: 3\r\n\r\nabcd", "abc"},
        {ok + "Content-Length:3\r\n\r\nabc", "abc"},
        {"HTTP/1.1 206 Part\r\nContent-Length: \t 1 \t\r\n\r\na", "a"},
        {ok + "Content-Length: 0\r\n\r\n", ""},
        {ok + headers(199) + "Content-Length: 1\r\n\r\na", "a"},
        {ok + headers(200) + "Content-Length: 1\r\n\r\na", "FAILED"},
        {"HTTP/1.0 204 None\r\n\r\n", "FAILED"},
        {"HTTP/1.0 2\r\n\r\n", "FAILED"},
        {"\r\n\r\n", "FAILED"},
        {ok + "A: " + std::string(AsyncRequest::maxHeadSize, 'b'), "FAILED"},
        {ok + "no colon\r\nContent-Length: 1\r\n\r\na", "FAILED"},
        {ok + "Content-Length: -1\r\n\r\n", "FAILED"},
        {ok + "Content-Length: many\r\n\r\n", "FAILED"},
        {ok + "Content-Length:\r\n\r\n", "FAILED"},
        {ok + "Content-Length: 0x10\r\n\r\n0123456789ABCDEF", "FAILED"},
        {ok + "Content-Length: 1e3\r\n\r\na", "FAILED"},
        {ok + "Content-Length: 1 2\r\n\r\na", "FAILED"},
        {ok + "Content-Length: 4294967295\r\n\r\n", "FAILED"},
        {ok + "Content-Length: 4294967296\r\n\r\n", "FAILED"},
    };
    for (auto const& [answer, expected] : cases) {
        EXPECT_EQ(exchange(answer, false), expected) << answer.substr(0, 80);
    }
}

TEST_F(SendQueue, TakesTheLinksEndAsTheEndOfABodyWithoutLength) {
    std::string longBody;
    // The digits of 0, 1, 2 and so on: unlike a repeated letter, they show a piece that is lost or
    // out of place.
    for (int number = 0; longBody.size() < 300'000; ++number) {
        longBody += std::to_string(number);
    }
    // Without a length, the end of the link completes the body, even an empty one. It doesn't
    // excuse a body shorter than its stated length, nor a head that lacks its empty line. Header
    // names count in either case, and a chunked body is refused instead of being passed on with
    // its chunk sizes.
    std::pair<std::string, std::string> const cases[] = {
        {ok + "\r\n" + longBody, longBody},
        {ok + "content-length: 4\r\n\r\nabc", "FAILED"},
        {ok + "\r\n", ""},
        {ok + "Transfer-Encoding: Identity\r\n\r\nabc", "abc"},
        {ok + "Content-Length: 4\r\n\r\nabc", "FAILED"},
        {ok + "transfer-encoding: chunked\r\n\r\n3\r\nabc\r\n0\r\n\r\n", "FAILED"},
        {ok, "FAILED"},
        {"", "FAILED"},
    };
    for (auto const& [answer, expected] : cases) {
        // Not `EXPECT_EQ`, which would print the long body on failure.
        EXPECT_TRUE(exchange(answer, true) == expected) << answer.substr(0, 80);
    }
}

TEST_F(SendQueue, TakesAResetForAFailure) {
    support::ClosedPort const port;
    // Turns the bound port into a listening one, so the test can accept on the bare socket and
    // control how it closes.
    ASSERT_TRUE(socketApi::listen(port.socket(), 1));
    AsyncRequest request({"127.0.0.1", port.number(), ""}, {});
    CountingEvent event;
    queue().add(request, event);
    int const client = accept4(port.socket(), nullptr, nullptr, SOCK_CLOEXEC);
    // There is no length, so after an orderly close this would be a complete answer.
    std::string const start = ok + "\r\nthe beginning";
    EXPECT_EQ(write(client, start.data(), start.size()), static_cast<ssize_t>(start.size()));
    // With a linger time of zero, `close` resets the connection instead of ending it in order.
    linger const reset{.l_onoff = 1, .l_linger = 0};
    setsockopt(client, SOL_SOCKET, SO_LINGER, &reset, sizeof(reset));
    close(client);
    queue().waitAll();
    EXPECT_EQ(request.outcome(), Outcome::Failed);
}

TEST_F(SendQueue, KeepsTheOrderOfTheRequestsToAServerThatCannotBeReached) {
    std::optional<support::ClosedPort> closed(std::in_place);
    uint16_t const port = closed->number();
    AsyncRequest first({"127.0.0.1", port, "first"}, {});
    AsyncRequest second({"127.0.0.1", port, "second"}, {});
    AsyncRequest other(endpoint(), {});
    CountingEvent event, firstEvent, otherEvent;
    // Repeats `first` for as long as it fails, so it stays ahead of `second` until the server
    // exists.
    firstEvent.reaction = [&] { return first.outcome() == Outcome::Failed ? Next::Repeat : Next::Forget; };
    first.slowDown();
    queue().add(first, firstEvent);
    // From here on the queue knows that the server can't be reached.
    ASSERT_TRUE(support::waitUntil([&] { return firstEvent.doneCount > 0; }));
    queue().add(second, event);
    queue().add(other, otherEvent);
    accept()->send(ok + "Content-Length: 0\r\n\r\n");
    EXPECT_TRUE(support::waitUntil([&] { return otherEvent.doneCount > 0; }));
    // `other` goes to a different server and has passed, but `second` must wait behind `first`.
    // Its event never repeats, so an early attempt would have lost it.
    EXPECT_EQ(event.doneCount, 0);

    // Releases the port, which the late server is about to bind.
    closed.reset();
    support::LinkAcceptor lateServer(drivers::createPosixTcpServer(true, 8, port, 0, true, getDefaultPool()));
    for (char const* const path : {"/first ", "/second "}) {
        auto const client = lateServer.take();
        ASSERT_TRUE(client && support::waitUntil([&] { return !client->packets().empty(); }));
        // The space after the path makes sure that the whole path is compared.
        EXPECT_TRUE(client->take().at(0).starts_with(std::string("POST ") + path));
        client->send(ok + "Content-Length: 0\r\n\r\n");
    }
    queue().waitAll();
}

TEST_F(SendQueue, SlowedRequestsTakeTurnsBehindTheOthers) {
    SlowRefusals refusals;
    // One server answers on four loopback addresses, so that the requests count as going to
    // different servers and don't wait for each other's success.
    AsyncRequest requests[] = {AsyncRequest({"127.0.0.1", refusals.server.port(), "a"}, {}),
                               AsyncRequest({"127.0.0.2", refusals.server.port(), "b"}, {}),
                               AsyncRequest({"127.0.0.3", refusals.server.port(), "c"}, {}),
                               AsyncRequest({"127.0.0.4", refusals.server.port(), "d"}, {})};
    CountingEvent slowEvent, event;
    slowEvent.reaction = [&] {
        // The first three are slowed down at once, and each is followed by the next one.
        if (int const index = slowEvent.doneCount; index < 3) {
            requests[index].slowDown();
            queue().add(requests[index + 1], index < 2 ? slowEvent : event);
        }
        // The first four calls repeat, for a, b, c and a again; the next three forget b, c and a.
        return slowEvent.doneCount < 4 ? Next::Repeat : Next::Forget;
    };
    queue().add(requests[0], slowEvent);
    queue().waitAll();
    // "d" was never slowed and uses the other event, so it is sent once, before the slowed ones
    // get their second turn. They then go round in the order in which they were slowed.
    EXPECT_EQ(refusals.order, "abcdabca");
}

TEST_F(SendQueue, TwoRefusedRequestsDontHoldUpTheNextForEver) {
    // Ends the test even if "c" never gets its turn: 35 refusals of 300 ms take about ten seconds.
    constexpr int forEver = 35;
    SlowRefusals refusals;
    AsyncRequest first({"127.0.0.1", refusals.server.port(), "a"}, {});
    AsyncRequest second({"127.0.0.1", refusals.server.port(), "b"}, {});
    AsyncRequest next({"127.0.0.1", refusals.server.port(), "c"}, {});
    CountingEvent refusedEvent, event;
    refusedEvent.reaction = [&] {
        // The refused ones repeat until "c" has been tried, so their count tells how long it was
        // held up.
        return event.doneCount == 0 && refusedEvent.doneCount < forEver ? Next::Repeat : Next::Forget;
    };
    first.slowDown();
    second.slowDown();
    queue().add(first, refusedEvent);
    queue().add(second, refusedEvent);
    queue().add(next, event);
    queue().waitAll();
    EXPECT_LT(refusedEvent.doneCount, forEver) << refusals.order;
}

TEST_F(SendQueue, InAHurryASlowedRequestKeepsItsPlace) {
    SlowRefusals refusals;
    AsyncRequest slowed({"127.0.0.1", refusals.server.port(), "a"}, {});
    AsyncRequest others[] = {AsyncRequest({"127.0.0.2", refusals.server.port(), "b"}, {}),
                             AsyncRequest({"127.0.0.2", refusals.server.port(), "c"}, {})};
    CountingEvent slowEvent, event;
    slowEvent.reaction = [&] {
        if (slowEvent.doneCount > 0) {
            return Next::Forget;
        }
        slowed.slowDown();
        // Set during the first attempt of "a", before the others are added, so it applies to every
        // choice that follows.
        queue().setHurried(true);
        queue().add(others[0], event);
        queue().add(others[1], event);
        return Next::Repeat;
    };
    queue().add(slowed, slowEvent);
    queue().waitAll();
    // "a" gets its second attempt after "b" and needn't wait for "c" as well.
    EXPECT_EQ(refusals.order, "abac");
}

TEST_F(SendQueue, ASlowedRequestIsNotHeldUpForEverByAStreamOfOthers) {
    constexpr size_t forEver = 1000;
    support::ClosedPort const closed, otherClosed;
    AsyncRequest slowed({"127.0.0.1", closed.number(), ""}, {});
    // The queue works on the caller's objects, and a list keeps its elements in place while it
    // grows.
    std::list<AsyncRequest> stream;
    CountingEvent slowEvent, event;
    slowEvent.reaction = [&] { return slowEvent.doneCount == 0 ? Next::Repeat : Next::Forget; };
    event.reaction = [&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        // Each finished request adds its successor, so another is always waiting until the slowed
        // one has had two attempts. The limit stops the stream if that never happens.
        if (slowEvent.doneCount < 2 && stream.size() < forEver) {
            queue().add(stream.emplace_back(Endpoint("127.0.0.1", otherClosed.number(), ""), cstl::Bytes()),
                        event);
        }
        return Next::Forget;
    };
    slowed.slowDown();
    queue().add(slowed, slowEvent);
    // Called directly to add the first request of the stream; the queue's own calls add the rest.
    event.reaction();
    queue().waitAll();
    EXPECT_LT(stream.size(), forEver);
}

TEST_F(SendQueue, LetsTheOthersPassARequestThatItsServerHasDroppedThreeTimes) {
    // When the next one fails too, it is the server's fault, and the order counts again.
    for (bool const failsAll : {false, true}) {
        std::string order;
        support::LinkAcceptor const picky(
            drivers::createPosixTcpServer(true, 16, 0, 0, true, getDefaultPool()),
            [&](LinkPtr const& link, std::string const& packet) {
                order += packet.substr(std::string_view("POST /").size(), 1);
                // `order` already includes this request, so failures are possible for the first
                // seven and the eighth succeeds.
                bool const fails = order.size() < 8 && (failsAll || order.back() == 'a');
                link->send(cstl::asBytes(fails ? "HTTP/1.0 500 No\r\n\r\n"
                                               : "HTTP/1.0 200 OK\r\nContent-Length: 0\r\n\r\n"));
            });
        AsyncRequest first({"127.0.0.1", picky.port(), "a"}, {});
        AsyncRequest second({"127.0.0.1", picky.port(), "b"}, {});
        CountingEvent firstEvent, secondEvent;
        firstEvent.reaction = [&] {
            // "b" joins after the first failure of "a", or, when all fail, after the fourth, when
            // "a" may already be passed.
            if (firstEvent.doneCount == (failsAll ? 3 : 0)) {
                // After an attempt it waits for the next one, since the server may be back.
                queue().add(second, secondEvent);
            }
            if (firstEvent.doneCount == 2) {
                // Like the dialog, this takes so long that the server may be back.
                std::this_thread::sleep_for(std::chrono::milliseconds(300));
                first.slowDown();
            }
            return first.outcome() == Outcome::Failed ? Next::Repeat : Next::Forget;
        };
        secondEvent.reaction = [&] {
            return second.outcome() == Outcome::Failed ? Next::Repeat : Next::Forget;
        };
        queue().add(first, firstEvent);
        queue().waitAll();
        // If only "a" fails, "b" passes after its fourth attempt and "a" goes on until the eighth
        // request succeeds. If all fail, "b" is let past once, as the sixth request; its failure
        // puts "a" in front again, and "b" follows only once "a" has succeeded as the eighth.
        EXPECT_EQ(order, failsAll ? "aaaaabaab" : "aaaabaaa");
    }
}

TEST_F(SendQueue, WaitsForEventsAndTheirRetries) {
    constexpr int attempts = 200;
    // Its links are closed as soon as they are accepted.
    DriverPtr const rudeServer = drivers::createPosixTcpServer(true, 1, 0, 0, true, getDefaultPool());
    AsyncRequest request({"127.0.0.1", rudeServer->asLinksEmittingDriver()->getLocalPort(), ""}, {});
    CountingEvent event;
    event.reaction = [&] {
        EXPECT_EQ(request.outcome(), Outcome::Failed);
        // The current attempt isn't counted yet, hence the + 1: with 199 earlier calls the 200th
        // forgets the request.
        return event.doneCount + 1 < attempts ? Next::Repeat : Next::Forget;
    };
    support::LogCapture log;
    queue().add(request, event);
    // Must not return between a failure and its repetition, when the request is in neither
    // attempt.
    queue().waitPending();
    EXPECT_EQ(event.doneCount, attempts);
    EXPECT_TRUE(log.contains("Waiting for old send requests to proceed"));
    EXPECT_TRUE(log.contains("all requests are done"));
}

TEST_F(SendQueue, ASlowedRequestLogsOnlyANewCause) {
    std::atomic<int> attempts = 0;
    support::LinkAcceptor const failing(drivers::createPosixTcpServer(true, 8, 0, 0, true, getDefaultPool()),
                                        [&](LinkPtr const& link, std::string const&) {
                                            // Attempts 1 to 3 get one status line and 4 to 6
                                            // another, with a control character in it.
                                            link->send(cstl::asBytes(++attempts < 4
                                                                         ? "HTTP/1.0 500 No\r\n\r\n"
                                                                         : "HTTP/1.0 503 Busy\x1B\r\n\r\n"));
                                        });
    AsyncRequest request({"127.0.0.1", failing.port(), ""}, {});
    request.slowDown();
    CountingEvent event;
    event.reaction = [&] { return attempts < 6 ? Next::Repeat : Next::Forget; };
    support::LogCapture log;
    queue().add(request, event);
    queue().waitAll();
    // Six failures leave two warnings, since only the first and the fourth differ from the one
    // before. The control character is logged as "?".
    EXPECT_EQ(log.texts(ovs::MSG_WARNING),
              std::vector<std::string>({"server returned non-ok result: HTTP/1.0 500 No",
                                        "server returned non-ok result: HTTP/1.0 503 Busy?"}));
}

TEST_F(SendQueue, ASlowedRequestIsRepeatedRarely) {
    using Clock = std::chrono::steady_clock;
    support::ClosedPort const closed;
    AsyncRequest request({"127.0.0.1", closed.number(), ""}, {});
    request.slowDown();
    std::vector<Clock::time_point> failures;
    CountingEvent event;
    event.reaction = [&] {
        failures.push_back(Clock::now());
        return failures.size() < 3 ? Next::Repeat : Next::Forget;
    };
    queue().add(request, event);
    queue().waitAll();
    ASSERT_EQ(failures.size(), 3u);
    // A closed port refuses at once, so practically all of this time is the two pauses between
    // three attempts.
    EXPECT_GE(failures[2] - failures[0], std::chrono::milliseconds(500));
}

TEST_F(SendQueue, LosesNoRequestWhileItsWorkerComesAndGoes) {
    support::ClosedPort const closed;
    auto const sendMany = [&] {
        // Two threads keep emptying and refilling the queue, so requests often arrive just as it
        // runs out of work. One that was lost would leave `sendAndWait` blocked for ever.
        for (int round = 0; round < 100; ++round) {
            SyncRequest request({"127.0.0.1", closed.number(), ""}, {});
            EXPECT_FALSE(request.sendAndWait());
            EXPECT_EQ(request.outcome(), Outcome::Failed);
        }
    };
    auto other = std::async(std::launch::async, sendMany);
    sendMany();
}

TEST_F(SendQueue, StopsWhileTheServerReadsNothingOrAcceptsNothing) {
    // It never accepts: the system takes connections until the backlog is full, and then answers no more.
    support::ClosedPort const deaf;
    // Listens without ever accepting, so connections are completed by the system but nobody reads
    // from them.
    ASSERT_TRUE(socketApi::listen(deaf.socket(), 1));
    // Far more than the socket buffers take, so in the first round the connection succeeds and the
    // sending stalls.
    std::string const hugeBody(16 * 1024 * 1024, 'x');
    support::ClosedPort const fillers[2];

    for (bool const isBacklogFull : {false, true}) {
        // In the second round these connections use up the backlog, so the request is stuck while
        // connecting.
        for (support::ClosedPort const& filler : std::span(fillers, isBacklogFull ? 2 : 0)) {
            std::atomic<bool> const dontWait = true;
            socketApi::connect(filler.socket(), {INADDR_LOOPBACK, deaf.number()}, &dontWait);
        }
        AsyncRequest stuck({"127.0.0.1", deaf.number(), ""}, cstl::asBytes(hugeBody));
        AsyncRequest waiting(endpoint(), {});
        CountingEvent event;
        queue().add(stuck, event);
        queue().add(waiting, event);
        // Neither request may end by itself; `waiting` is held up although its own server is free.
        EXPECT_FALSE(support::waitUntil([&] { return event.doneCount > 0; }, std::chrono::seconds(1)));

        // Runs on another thread so that the time it takes can be limited.
        auto stopped = std::async(std::launch::async, &AsyncSendQueue::destroyInstance);
        ASSERT_EQ(stopped.wait_for(std::chrono::seconds(60)), std::future_status::ready);
        EXPECT_EQ(event.doneCount, 0);
        // The stuck request and the waiting one are both abandoned, and neither is reported as
        // done.
        EXPECT_EQ(event.abandonedCount, 2);
        // The next round needs a queue again.
        AsyncSendQueue::createInstance(3u);
    }
}
