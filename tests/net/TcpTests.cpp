/*
 * Runs the TCP client and server drivers against each other, against a Python peer and against
 * bare sockets on the loopback interface. Drivers created with true as the first argument work on
 * threads of their own, so tests wait for the outcome; with false, the test moves things along
 * itself through update() and pollIncomingLinks(). framed() adds message boundaries to the byte
 * stream. Some tests read the use count in NetworkModules, which is shared by the process, so a
 * driver left over from elsewhere would upset them.
 */
#include "mem/CreatePool.h"
#include "net/core/detail/NetworkModules.h"
#include "net/core/drivers/PosixTcp.h"
#include "net/core/drivers/SocketPollVector.h"
#include "tests/net/NetTest.h"
#include "tests/support/links/ClosedPort.h"
#include "tests/support/python_peer/PythonPeer.h"

#include <future>
#include <numeric>
#include <sys/socket.h>

namespace net::test {
namespace {

using core::detail::NetworkModules;

// TCP carries a plain stream of bytes, so tests that compare whole messages need this layer on
// both ends. The layer has its own link limit, separate from that of the driver below.
DriverPtr framed(DriverPtr const& driver, uint32_t linkCount) {
    return wrapForCapabilities(driver, kCapBoundaries, linkCount, pool());
}

DriverPtr client(uint32_t linkCount = 1, uint16_t defaultPort = 0) {
    return createPosixTcpClient(true, linkCount, defaultPort, 0, true, pool());
}

// Binding to port 0 lets the system choose a free one, so tests ask the driver for the port
// afterwards.
DriverPtr server(uint32_t linkCount = 4) {
    return createPosixTcpServer(true, linkCount, 0, 0, true, pool());
}

TEST(Tcp, ExchangesFramedMessagesWithAPythonPeerThatSpeaksFirstAndHangsUpMidMessage) {
    std::string ramp(256 * 40, '\0');
    // The char counter wraps around, so the 10240 bytes hold each byte value 40 times, zero
    // included. A layer that treated some value as special would damage this message.
    std::iota(ramp.begin(), ramp.end(), '\0');
    for (char const* chunkSize : {"1", "7", "65536"}) {
        support::PythonPeer peer(peerScript, {"messages", chunkSize});
        LogCapture log;
        // The log capture exists before the connection does, because the peer may finish and hang
        // up before the next statement runs.
        PacketRecorder link(connect(framed(client(1, peer.readPort()), 1), "127.0.0.1"), echo);
        ASSERT_TRUE(link.waitForDisconnection());
        EXPECT_EQ(peer.finish(), 0);
        // The unfinished last message must not show up here, not even in part.
        EXPECT_EQ(link.take(),
                  Packets({"", "hello", std::string(127, 'x'), std::string(128, 'y'), ramp, ""}));
        EXPECT_EQ(link.link()->state(), LinkState::Broken);
        EXPECT_EQ(log.count("remote side has gracefully closed the connection"), 1u);
        EXPECT_EQ(log.count("disconnectByFailedRead()"), 1u);
    }
}

TEST(Tcp, SurvivesAPeerThatAbortsDuringASend) {
    support::PythonPeer peer(peerScript, {"reset"});
    // Without a reader it is the send that finds out.
    DriverPtr const driver = createPosixTcpClient(false, 1, peer.readPort(), 0, false, pool());
    PacketRecorder link(connect(driver, "127.0.0.1"));
    LogCapture log;
    std::string const block(1 << 20, 'x');
    // The first sends may still succeed, since the system buffers them before the abort is
    // noticed. The loop therefore goes on until a write fails.
    while (log.count("disconnectByFailedWrite()") == 0) {
        link.send(block);
    }
    // Further sends and an update on the dead link must neither log a second failure nor notify
    // the recorder again.
    link.send(block);
    driver->update();
    link.send(block);
    EXPECT_EQ(link.link()->state(), LinkState::Reset);
    EXPECT_EQ(link.disconnections(), 1);
    EXPECT_EQ(log.count("disconnectByFailedWrite()"), 1u);
}

TEST(Tcp, AFailedWriteLosesNothingThatThePeerHasSent) {
    LinkAcceptor acceptor(framed(server(), 1));
    DriverPtr const driver = framed(createPosixTcpClient(false, 1, 0, 0, true, pool()), 1);
    PacketRecorder link(connect(driver, acceptor.address()));
    Packets const messages(1000, std::string(100, 'm'));
    {
        // The recorder lives only in this block, so the server's side lets go of the connection
        // right after its 1000 messages.
        std::unique_ptr<PacketRecorder> const peer = acceptor.take();
        link.send("unread");
        std::ranges::for_each(messages, [&](std::string const& message) { peer->send(message); });
    }
    LogCapture log;
    // This driver has no reader, so only the write can discover here that the peer is gone, while
    // the messages still wait unread in the socket.
    ASSERT_TRUE(waitUntil([&] {
        link.send("is anybody there?");
        return log.contains(ovs::MSG_REPORT, "disconnectByFailedWrite()");
    }));
    // The link may close only after the updates have read what was left; otherwise the comparison
    // below would miss messages.
    ASSERT_TRUE(waitUntil([&] {
        driver->update();
        return !link.link()->isOpen();
    }));
    EXPECT_EQ(link.take(), messages);
}

TEST(Tcp, ThePeerGetsTheLastMessagesAlthoughItsOwnGoUnread) {
    std::string const farewell(4 << 20, 'f');
    LinkAcceptor acceptor(createPosixTcpServer(false, 1, 0, 0, true, pool()));
    support::ClosedPort const peer;
    ASSERT_TRUE(socketApi::connect(peer.socket(), {INADDR_LOOPBACK, acceptor.port()}));
    // The server has no thread, so the connection made above is not taken up until this poll.
    acceptor.source().pollIncomingLinks();
    // These bytes are never read by the server. Closing a socket with unread input can make the
    // system reset the connection and throw away data still under way, which would cut the
    // farewell short. MSG_DONTWAIT keeps the call from blocking on a full buffer, and MSG_NOSIGNAL
    // prevents SIGPIPE once the server has closed.
    auto const chatter = [&] { return ::send(peer.socket(), "chatter", 7, MSG_NOSIGNAL | MSG_DONTWAIT); };
    chatter();
    // Reading needs a thread of its own: 4 MiB may exceed what the socket buffers take, and the
    // send below would then wait for a reader.
    auto received = std::async(std::launch::async, [&] {
        std::vector<char> text(farewell.size());
        size_t size = 0;
        // step starts at 1 only to enter the loop. A failed recv gives -1, which max() keeps out
        // of the sum. When the text is full, the requested length is 0, so recv returns 0 and the
        // loop ends.
        for (ssize_t step = 1; step > 0; size += static_cast<size_t>(std::max<ssize_t>(step, 0))) {
            chatter();
            step = recv(peer.socket(), text.data() + size, std::min<size_t>(text.size() - size, 10'000), 0);
        }
        return size;
    });
    // The recorder is a temporary that ends with this statement, so the link is let go immediately
    // after the send.
    acceptor.take()->send(farewell);
    EXPECT_EQ(received.get(), farewell.size());
}

TEST(Tcp, KeepsWhatArrivesBeforeTheFirstProcessor) {
    LinkAcceptor acceptor(framed(server(), 4));
    DriverPtr const driver = framed(client(2), 2);
    // No processor is attached to this link until the last line, so the greeting has to be kept in
    // the meantime.
    LinkPtr const early = connect(driver, acceptor.address());
    acceptor.take()->send("greeting");

    // A round trip on a second link proves that the reader has had its chance to lose the greeting.
    PacketRecorder other(connect(driver, acceptor.address()));
    acceptor.take()->send("later");
    ASSERT_EQ(other.waitAndTake(1), Packets({"later"}));

    EXPECT_EQ(PacketRecorder(early).waitAndTake(1), Packets({"greeting"}));
}

TEST(Tcp, NoticesTheEndOfALinkThatNobodyListensTo) {
    DriverPtr const deaf = server();
    // The client driver is a temporary: from here on the test holds only the link. Nobody listens
    // at the server either, so the accepted connection is not kept, and the client has to notice
    // that without a processor.
    LinkPtr const link =
        client()->asIPv4Driver()->connect(loopbackAddress, deaf->asLinksEmittingDriver()->getLocalPort());
    ASSERT_TRUE(link);
    EXPECT_TRUE(waitUntil([&] { return link->state() == LinkState::Broken; }));
}

TEST(Tcp, LongMessagesFromSeveralThreadsStayWholeWhileSignalsInterruptTheSends) {
    // The flags stay zero, so SA_RESTART is not set and a signal makes a blocked system call
    // return early with EINTR. The empty handler only keeps SIGUSR1 from ending the process.
    struct sigaction action = {};
    action.sa_handler = [](int) {};
    sigaction(SIGUSR1, &action, nullptr);
    LinkAcceptor acceptor(framed(server(), 1));
    LinkPtr const link =
        connect(framed(createPosixTcpClient(true, 1, 0, 65536, true, pool()), 1), acceptor.address());
    std::unique_ptr<PacketRecorder> const accepted = acceptor.take();

    Packets const messages{std::string(3 << 20, 'a'), std::string(3 << 20, 'b')};
    std::atomic<bool> isDone = false;
    std::vector<std::jthread> senders;
    for (std::string const& message : messages) {
        senders.emplace_back([&] {
            link->send(cstl::asBytes(message));
            // The thread must stay alive after its send, because the loop below goes on signalling
            // both threads through their handles.
            EXPECT_TRUE(waitUntil([&] { return isDone.load(); }));
        });
    }
    Packets received;
    EXPECT_TRUE(waitUntil([&] {
        for (std::jthread& sender : senders) {
            pthread_kill(sender.native_handle(), SIGUSR1);
        }
        // take() empties the recorder, so messages from separate passes are gathered here until
        // both have come.
        std::ranges::move(accepted->take(), std::back_inserter(received));
        return received.size() == messages.size();
    }));
    isDone = true;
    // Either thread may win the link first, so the order is open; but each message must arrive
    // unmixed with the other.
    EXPECT_TRUE(std::ranges::is_permutation(received, messages));
}

TEST(Tcp, RefusesBadAddressesAndKeepsItsSlot) {
    LinkAcceptor acceptor(server());
    // The default port is the good one, so a driver that ignored a bad port in the address and
    // fell back to the default would connect and be caught.
    DriverPtr const driver = client(1, acceptor.port());
    LogCapture log;
    // Adding 65536 gives a number that, cut to 16 bits, is the good port again: 40000 becomes
    // 105536 and would wrap back to 40000. The long run of zeros likewise leaves the numeric value
    // unchanged. Only the last address is well formed, and it fails in connect itself.
    for (std::string const& address :
         {"127.0.0.1:0"s, "127.0.0.1:"s, "127.0.0.1:-1"s,
          "127.0.0.1:" + std::to_string(acceptor.port() + 65536),
          "127.0.0.1:" + std::string(1014, '0') + std::to_string(acceptor.port()), ":80"s, "127.0.0.1:1"s}) {
        EXPECT_FALSE(connect(driver, address)) << address;
    }
    EXPECT_TRUE(log.contains(ovs::MSG_WARNING, "failed to determine ip address from: "));
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "error at connect(ipAddress=127.0.0.1, port=1): 111"));

    LinkPtr const link = driver->asIPv4Driver()->connect(loopbackAddress, 0);
    ASSERT_TRUE(link);
    EXPECT_FALSE(connect(driver, "127.0.0.1"));
    EXPECT_EQ(driver->asIPv4Driver()->getLocalAddress(link), loopbackAddress);
    DriverPtr const layer = wrapForCapabilities(driver, kCapBoundaries, 1, pool());
    LinkPtr const upper = layer->asWrappingDriver()->wrap(link);
    EXPECT_EQ(layer->asIPv4Driver()->getLocalAddress(upper), loopbackAddress);
    EXPECT_EQ(layer->asIPv4Driver()->getLocalAddress(link), ext::noAddress) << "the link is not the layer's";
    EXPECT_EQ(describe(link, acceptor.address().size() + 1), acceptor.address());
    EXPECT_EQ(describe(link, acceptor.address().size()), "refused");
}

TEST(Tcp, GivesUpAPeerThatDoesNotAnswer) {
    // It accepts nothing: the system takes connections until the backlog is full, and then answers no more.
    support::ClosedPort const deaf;
    ASSERT_TRUE(socketApi::listen(deaf.socket(), 1));
    // The array keeps the three sockets open together, so that earlier connections go on filling
    // the backlog while later ones try.
    support::ClosedPort const clients[3];
    bool isConnected = true;
    for (support::ClosedPort const& client : clients) {
        // Each pass overwrites the result, so only the last client counts; the earlier ones may
        // well connect.
        isConnected = socketApi::connect(client.socket(), {INADDR_LOOPBACK, deaf.number()}, nullptr, 200);
    }
    EXPECT_FALSE(isConnected);
}

TEST(Tcp, GivesUpAPeerThatTakesNothing) {
    LinkAcceptor acceptor(server());
    support::ClosedPort const silent;
    ASSERT_TRUE(socketApi::connect(silent.socket(), {INADDR_LOOPBACK, acceptor.port()}));
    std::unique_ptr<PacketRecorder> const accepted = acceptor.take();
    // 64 MiB is meant to exceed what the socket buffers hold. As the silent side never reads, the
    // send cannot complete and has to end in a disconnection rather than wait forever.
    accepted->send(std::string(64 << 20, 'x'));
    EXPECT_TRUE(accepted->waitForDisconnection());
}

TEST(Tcp, FactoriesLogWhatTheyCannotDo) {
    LinkAcceptor occupant(server());
    mem::PoolPtr small;
    mem::createBufferPool(small, "small", 16384, pool(), true);
    LogCapture log;
    // The four calls match the four texts below in order: one link over the limit of 64, a port
    // that the occupant already holds, a pool too small for the receive buffer, and a size above 4
    // MiB. The last is only cut down, so that driver is still created.
    EXPECT_FALSE(client(65));
    EXPECT_FALSE(createPosixTcpServer(true, 1, occupant.port(), 0, false, pool()));
    EXPECT_FALSE(createPosixTcpClient(true, 1, 0, 0, false, small));
    EXPECT_TRUE(createPosixTcpClient(false, 64, 0, 5000000, false, pool()));
    for (char const* text : {"maximum links count is too big, 65 > 64", "error at bind(port=",
                             "failed to allocate rcvBuffer", "currently 4mb, truncating size"}) {
        EXPECT_EQ(log.count(text), 1u) << text;
    }
    // Only the occupant may be counted; the failed attempts and the temporary client must have
    // given back their use.
    EXPECT_EQ(NetworkModules::componentUseCount(), 1);
}

TEST(Tcp, DropsAChainOfTooManyParts) {
    LinkAcceptor acceptor(framed(server(), 1));
    LinkPtr const link = connect(framed(client(), 1), acceptor.address());
    std::vector<PacketChain> parts(64, {cstl::asBytes("p")});
    // The vector has its full size already, so the addresses linked here stay valid.
    for (size_t i = 1; i < parts.size(); ++i) {
        parts[i - 1].next = &parts[i];
    }
    LogCapture log;
    // The length prefix is a part too.
    for (PacketChain const* first : {&parts[0], &parts[1]}) {
        SendTargetList target{link.get()};
        link->driver().send(&target, *first);
    }
    EXPECT_EQ(acceptor.take()->waitAndTake(1), Packets({std::string(63, 'p')}));
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "65 parts"));
}

TEST(Tcp, WithoutThreadsNothingHappensUntilTheOwnerPolls) {
    DriverPtr const driver = framed(createPosixTcpServer(false, 1, 0, 0, true, pool()), 1);
    LinkAcceptor acceptor(driver);
    EXPECT_EQ(driver->capabilities(), 31u);
    EXPECT_EQ(acceptor.source().pollingRequired(), 1u);

    DriverPtr const clients = framed(client(2), 2);
    // The declarators run from left to right, so first connects before surplus. The system
    // completes both connections without the server, which has room for only one link.
    PacketRecorder first(connect(clients, acceptor.address())), surplus(connect(clients, acceptor.address()));
    first.send("hello");
    EXPECT_EQ(acceptor.count(), 0u);
    ASSERT_TRUE(waitUntil([&] {
        // Polling takes up the first connection and turns the second away, which the surplus
        // client sees as a disconnection.
        acceptor.source().pollIncomingLinks();
        return surplus.disconnections() > 0;
    }));

    std::unique_ptr<PacketRecorder> const accepted = acceptor.take();
    EXPECT_EQ(accepted->packets(), Packets());
    EXPECT_TRUE(waitUntil([&] {
        // Accepting a link does not read from it: "hello" arrives only through update(), which is
        // separate from polling for links.
        driver->update();
        return accepted->packets() == Packets({"hello"});
    }));
}

TEST(Tcp, APollEndsAlthoughEachConnectionBringsTheNext) {
    constexpr int endlessly = 1000;
    struct Caller : IncomingLinksProcessor {
        void onIncomingLink(IncomingLinksSource*, LinkPtr const&) override {
            // The limit stops the chain even if the poll itself does not, so a failure shows up as
            // a count of 1000 instead of a hang. The new link is dropped at once, which frees the
            // client's only slot for the next call.
            if (++count < endlessly) {
                connect(clients, address);
            }
        }
        int count = 0;
        std::string address;
        DriverPtr clients = createPosixTcpClient(false, 1, 0, 0, true, pool());
    } caller;
    DriverPtr const driver = createPosixTcpServer(false, 1, 0, 0, true, pool());
    ext::LinksEmittingDriver& emitter = *driver->asLinksEmittingDriver();
    caller.address = "127.0.0.1:" + std::to_string(emitter.getLocalPort());
    emitter.getIncomingLinksSource()->addProcessor(&caller);
    connect(caller.clients, caller.address);
    emitter.getIncomingLinksSource()->pollIncomingLinks();
    // One poll must return before it has followed the whole chain, although a new connection is
    // waiting each time it has handled one.
    EXPECT_LT(caller.count, endlessly);
    emitter.getIncomingLinksSource()->removeProcessor(&caller);
}

TEST(Tcp, TheLastReleaseNotifiesClosesAndEndsTheDriver) {
    struct Watcher : IncomingPacketsProcessor {
        void onIncomingPackets(LinkPtr const&, cstl::Bytes) override {}
        void onLinkDisconnected(LinkPtr const& link) override {
            states.push_back(link->state());
            // Taking a reference inside the notice brings the link back into use after its last
            // owner has let go.
            kept = link;
        }
        std::vector<LinkState> states;
        LinkPtr kept;
    } watcher;
    LinkAcceptor acceptor(server());
    // The client driver is a temporary, so the link alone keeps it in use; dropping the link must
    // therefore end the driver too.
    LinkPtr link = connect(client(), acceptor.address());
    link->addProcessor(&watcher);
    std::unique_ptr<PacketRecorder> const accepted = acceptor.take();

    link.reset();
    EXPECT_TRUE(accepted->waitForDisconnection());
    // A use taken during the last notice counts like any other.
    EXPECT_EQ(watcher.kept->state(), LinkState::Disconnected);
    // The two uses are the acceptor's server and the client driver, which the kept link still
    // holds. Dropping that link leaves one.
    EXPECT_EQ(NetworkModules::componentUseCount(), 2);
    watcher.kept.reset();
    EXPECT_EQ(NetworkModules::componentUseCount(), 1);
    // The second final release must not send another notice, so exactly one state is recorded.
    EXPECT_EQ(watcher.states, std::vector({LinkState::Disconnected}));
}

TEST(Tcp, AServerIsGoneWhenItsOwnerLetsGoEvenWhileItRefusesAConnection) {
    struct Refuser : IncomingLinksProcessor {
        // The link is not kept, which refuses the connection. The flag is atomic because the
        // server's thread sets it while the test reads it.
        void onIncomingLink(IncomingLinksSource*, LinkPtr const&) override { wasAsked = true; }
        std::atomic<bool> wasAsked = false;
    };
    DriverPtr const clients = client();
    for (int round = 0; round < 100; ++round) {
        Refuser refuser;
        DriverPtr listener = framed(server(), 1);
        ext::LinksEmittingDriver* const emitter = listener->asLinksEmittingDriver();
        emitter->getIncomingLinksSource()->addProcessor(&refuser);
        LinkPtr const link = clients->asIPv4Driver()->connect(loopbackAddress, emitter->getLocalPort());
        // Even rounds wait until the processor has been asked, so the shutdown falls close to the
        // refusal. Odd rounds shut down at once, perhaps before the connection has been taken up.
        while (round % 2 == 0 && !refuser.wasAsked) {
            std::this_thread::yield();
        }
        emitter->getIncomingLinksSource()->removeProcessor(&refuser);
        listener.reset();
        // There is no waiting here: the server has to be gone when reset() returns, leaving only
        // the client driver.
        ASSERT_EQ(NetworkModules::componentUseCount(), 1);
    }
}

TEST(Tcp, TheDriversMayEndOnTheirOwnThreads) {
    struct Dropper : IncomingPacketsProcessor, IncomingLinksProcessor {
        // Each callback drops a reference from inside a call made by the driver that it may end,
        // so that driver has to finish its work on its own thread.
        void onIncomingPackets(LinkPtr const&, cstl::Bytes) override { link.reset(); }
        void onIncomingLink(IncomingLinksSource*, LinkPtr const& incoming) override {
            incoming->send(cstl::asBytes("bye"));
            driver.reset();
        }
        DriverPtr driver = framed(server(), 1);
        LinkPtr link;
    } dropper;
    ext::LinksEmittingDriver* const emitter = dropper.driver->asLinksEmittingDriver();
    // The port is read before the processor is added, because the first incoming link makes the
    // dropper release the server, and emitter must not be used after that.
    uint16_t const port = emitter->getLocalPort();
    emitter->getIncomingLinksSource()->addProcessor(&dropper);

    LinkPtr link = connect(framed(client(1, port), 1), "127.0.0.1");
    // The member is set before the processor is attached, so that "bye" finds a reference to drop.
    // Resetting the local pointer below then leaves the dropper's as the only one held here.
    dropper.link = link;
    link->attachProcessor(&dropper);
    link->startReceiving();
    link.reset();
    EXPECT_TRUE(waitUntil([] { return !NetworkModules::isActive(); }));
}

TEST(Tcp, ChurnFromSeveralThreadsNeverCrossesConnections) {
    constexpr int threadCount = 4, roundCount = 60;
    struct EchoServer : IncomingLinksProcessor, IncomingPacketsProcessor {
        void onIncomingLink(IncomingLinksSource*, LinkPtr const& link) override {
            // An incoming link that nobody keeps is refused, so the server takes a reference by
            // hand and gives it back when the link disconnects.
            link->addRef();
            link->addProcessor(this);
        }
        void onIncomingPackets(LinkPtr const& link, cstl::Bytes bytes) override { link->send(bytes); }
        void onLinkDisconnected(LinkPtr const& link) override { link->release(); }
    } echoServer;
    DriverPtr listener = framed(server(64), 64);
    listener->asLinksEmittingDriver()->getIncomingLinksSource()->addProcessor(&echoServer);
    // Four threads use at most one link each at a time; twice that number leaves room for links
    // that are still closing while their successors connect.
    DriverPtr shared = framed(client(2 * threadCount, listener->asLinksEmittingDriver()->getLocalPort()), 8);

    auto const churn = [&](int thread) {
        for (int round = 0; round < roundCount; ++round) {
            // The mark is unique, "2/17" for round 17 of thread 2, so an echo that strays into a
            // reused slot shows up as a wrong first packet.
            std::string const mark = std::to_string(thread) + "/" + std::to_string(round);
            PacketRecorder link(connect(shared, "127.0.0.1"));
            link.send(mark);
            ASSERT_EQ(link.waitAndTake(1), Packets({mark}));
            // These echoes are still on their way when the link goes.
            for (int i = 0; i < round % 8; ++i) {
                link.send(mark);
            }
            // Even rounds disconnect explicitly and odd rounds only release the link, so both ways
            // of ending meet echoes under way.
            if (round % 2 == 0) {
                link.link()->disconnect();
            }
        }
    };
    {
        // Leaving this block joins the threads, so nobody uses the shared driver when it is
        // released below.
        std::vector<std::jthread> threads;
        for (int thread = 0; thread < threadCount; ++thread) {
            threads.emplace_back(churn, thread);
        }
    }
    shared.reset();
    listener.reset();
    EXPECT_TRUE(waitUntil([] { return !NetworkModules::isActive(); }));
}

TEST(SocketPollVector, LogsOverflowAndUnknownSockets) {
    SocketPollVector sockets;
    LogCapture log;
    // The 65 descriptors run from 100 to 164 and only 64 fit, so 164 is turned away and erasing it
    // later finds nothing. Descriptor 163 must still be found after 100 has gone, which leaves 64
    // - 2 = 62.
    for (int descriptor = 100; descriptor < 165; ++descriptor) {
        sockets.pushBack(descriptor, nullptr);
    }
    sockets.eraseFast(164);
    sockets.eraseFast(100);
    sockets.eraseFast(163);
    EXPECT_EQ(sockets.size(), 62u);
    EXPECT_EQ(log.texts(), Packets({"No space for socket descriptor in SocketPollVector during pushBack",
                                    "Socket descriptor is not found in SocketPollVector during eraseFast"}));
}

} // namespace
} // namespace net::test
