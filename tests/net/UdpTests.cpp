/*
 * Runs the UDP driver over real loopback sockets, against a Python peer and against other
 * instances of the same driver. Drivers made with `udp(false, ...)` take in datagrams when the
 * test calls `update()`, so those tests decide exactly when reception happens. Drivers made with
 * `udp(true, ...)` work without such calls, so whatever they receive has to be awaited with
 * `waitAndTake` or `waitUntil`. `PacketRecorder` sends on a link and collects what comes back,
 * while `LinkAcceptor` hands out recorders for the links that a driver opens for unknown senders.
 */
#include "net/core/detail/NetworkModules.h"
#include "net/core/drivers/PosixUdp.h"
#include "net/core/drivers/Signature.h"
#include "net/core/socketApi.h"
#include "tests/net/NetTest.h"
#include "tests/support/python_peer/PythonPeer.h"

#include <sys/resource.h>

namespace net::test {
namespace {

// The third argument is the local port; 0 lets the system pick a free one, so that drivers in the
// same test don't collide.
DriverPtr udp(bool threaded, uint32_t linkCount, uint16_t remotePort = 0) {
    return createPosixUdp(threaded, linkCount, 0, remotePort, pool());
}

TEST(Udp, TalksToAPythonPeerUnderChecksumAndSignature) {
    support::PythonPeer peer(peerScript, {"datagrams", "duel"});
    DriverPtr const checked = wrapForCapabilities(udp(true, 1, peer.readPort()), 3, 1, pool());
    // The signature driver encloses the checked one, so an outgoing datagram is signed first. The
    // word "duel" must be the same here and in the peer's arguments.
    PacketRecorder link(connect(createSignature(checked, 1, "duel", pool()), "localhost"));
    link.send("ping");
    EXPECT_EQ(link.waitAndTake(1), Packets({"pong"}));
    // The script's exit code is checked too, so a failure noticed only on the Python side still
    // fails the test.
    EXPECT_EQ(peer.finish(), 0);
}

TEST(Udp, GivesEachSenderALinkWhileThereAreAny) {
    DriverPtr const driver = udp(false, 1);
    LinkAcceptor acceptor(driver);
    EXPECT_EQ(acceptor.source().pollingRequired(), 2u);
    PacketRecorder first(connect(udp(true, 1), acceptor.address()));
    PacketRecorder second(connect(udp(true, 1), acceptor.address()));

    auto const receive = [&](PacketRecorder const& sender, std::string const& datagram) {
        sender.send(datagram);
        // Loopback delivers inside the send.
        driver->update();
    };
    // Sent without an update: the datagram waits in the socket, and no link may exist until the
    // driver has read it.
    first.send("one");
    EXPECT_EQ(acceptor.count(), 0u);
    // The update reads "one" first, which uses up the only link, so the second sender's datagram
    // is dropped.
    receive(second, "no link left");
    // The largest accepted datagram has 8192 bytes. One byte more is dropped whole rather than
    // cut, and an empty one is still delivered.
    receive(first, std::string(8193, 'x'));
    receive(first, std::string(8192, 'x'));
    receive(first, "");
    std::unique_ptr<PacketRecorder> accepted = acceptor.take();
    EXPECT_EQ(accepted->take(), Packets({"one", std::string(8192, 'x'), ""}));
    accepted->send("answer");
    EXPECT_EQ(first.waitAndTake(1), Packets({"answer"}));

    // Giving up the accepted link frees its place, so the second sender, refused before, now gets
    // a link.
    accepted.reset();
    receive(second, "two");
    EXPECT_EQ(acceptor.take()->take(), Packets({"two"}));
}

TEST(Udp, ADisconnectedLinkIsSilentAndItsPeerGetsANewOne) {
    // Two links are allowed because `old` is still held when the same peer is given its second
    // one.
    DriverPtr const driver = udp(false, 2);
    LinkAcceptor acceptor(driver);
    PacketRecorder const peer(connect(udp(true, 1), acceptor.address()));
    peer.send("old");
    driver->update();
    std::unique_ptr<PacketRecorder> const old = acceptor.take();
    old->link()->disconnect();
    // The repeated call must not be reported again: one disconnection is expected below.
    old->link()->disconnect();
    old->send("lost");
    peer.send("new");
    driver->update();
    std::unique_ptr<PacketRecorder> const renewed = acceptor.take();
    renewed->send("answer");

    EXPECT_EQ(old->packets(), Packets({"old"}));
    EXPECT_EQ(old->disconnections(), 1);
    EXPECT_EQ(old->link()->state(), LinkState::Disconnected);
    EXPECT_EQ(renewed->packets(), Packets({"new"}));
    // "lost" would have left before "answer", so once something has arrived, an exact comparison
    // shows that the disconnected link sent nothing.
    EXPECT_TRUE(waitUntil([&] { return !peer.packets().empty(); }));
    EXPECT_EQ(peer.packets(), Packets({"answer"}));
}

TEST(Udp, ReadsAddressesAndPorts) {
    DriverPtr const driver = udp(false, 1, 7777);
    // The text has 14 characters and needs one more for its terminator, so a buffer of 15 is
    // enough and one of 14 is refused.
    EXPECT_EQ(describe(connect(driver, "127.0.0.2"), 15), "127.0.0.2:7777");
    EXPECT_EQ(describe(connect(driver, "127.0.0.2"), 14), "refused");
    EXPECT_EQ(describe(connect(driver, "127.1:65535")), "127.0.0.1:65535");
    // Port 0 in this call stands for the driver's remote port, 7777; in an address text, as below,
    // it is an error.
    EXPECT_EQ(describe(driver->asIPv4Driver()->connect(loopbackAddress, 0)), "127.0.0.1:7777");
    EXPECT_EQ(describe(driver->asBroadcastDriver()->createBroadcastLink()), "255.255.255.255:7777");
    EXPECT_EQ(driver->asIPv4Driver()->getLocalAddress(nullptr), 0u) << "it listens on all interfaces";
    // Cut to 16 bits, 70000 would become the valid port 4464 and 65536 would become 0, so the
    // range must be checked before narrowing.
    for (std::string const& address :
         {"127.0.0.2:0"s, "127.0.0.2:65536"s, "127.0.0.2:70000"s, std::string(1024, '1')}) {
        EXPECT_FALSE(connect(driver, address)) << address;
    }

    LogCapture log;
    // The port still belongs to `driver`; 98 is EADDRINUSE on Linux.
    EXPECT_FALSE(createPosixUdp(true, 1, driver->asLinksEmittingDriver()->getLocalPort(), 0, pool()));
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "error at bind(): 98")) << log.text();
}

// The link leads back to the driver's own port, so each echo puts a new datagram into the socket
// that is being read. An update that read until the socket was empty would go on until the count
// stops the echoes, and the final comparison would fail instead of the test hanging.
TEST(Udp, AnUpdateEndsAlthoughEachAnswerIsAnsweredAtOnce) {
    constexpr int endlessly = 10'000;
    DriverPtr const driver = udp(false, 1);
    uint16_t const ownPort = driver->asLinksEmittingDriver()->getLocalPort();
    int count = 0;
    PacketRecorder const self(driver->asIPv4Driver()->connect(loopbackAddress, ownPort),
                              [&](LinkPtr const& link, std::string const& datagram) {
                                  if (++count < endlessly) {
                                      echo(link, datagram);
                                  }
                              });
    self.send("ball");
    driver->update();
    EXPECT_LT(count, endlessly);
}

TEST(Udp, LogsAFailedWaitAndGoesOn) {
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "the sanitizers' type checks open a pipe, and this test leaves no descriptor for it";
#endif
    LinkAcceptor acceptor(udp(true, 1));
    PacketRecorder const sender(connect(udp(false, 1), acceptor.address()));
    sender.send("before");
    std::unique_ptr<PacketRecorder> const accepted = acceptor.take();
    LogCapture log;

    // No wait may watch more descriptors than the process may have.
    rlimit usual;
    getrlimit(RLIMIT_NOFILE, &usual);
    // Just the soft limit is lowered, because a process without privileges could not raise the
    // hard one again. Descriptors that are already open stay usable.
    rlimit const tiny{1, usual.rlim_max};
    setrlimit(RLIMIT_NOFILE, &tiny);
    // Ends a wait that began under the usual limit, so that the next one meets the tiny limit and
    // fails with 22, EINVAL.
    sender.send("during");
    bool const isLogged = waitUntil([&] { return log.contains("select returned: -1 errcode: 22"); });
    setrlimit(RLIMIT_NOFILE, &usual);

    EXPECT_TRUE(isLogged);
    sender.send("after");
    // The failed waits may delay "during" but must not lose it.
    EXPECT_EQ(accepted->waitAndTake(3), Packets({"before", "during", "after"}));
}

TEST(Udp, BroadcastsAndMayEndOnItsOwnThread) {
    struct Dropper : IncomingLinksProcessor {
        void onIncomingLink(IncomingLinksSource*, LinkPtr const&) override {
            // Runs on the driver's own thread and drops the driver there. The lock makes it wait
            // until the test has finished with `emitter`, a plain pointer that does not keep the
            // driver alive.
            std::scoped_lock lock(mutex);
            driver.reset();
        }
        std::mutex mutex;
        DriverPtr driver = udp(true, 1);
    } dropper;
    {
        std::scoped_lock lock(dropper.mutex);
        ext::LinksEmittingDriver* const emitter = dropper.driver->asLinksEmittingDriver();
        emitter->getIncomingLinksSource()->addProcessor(&dropper);
        socketApi::setBroadcastAddress(0x7FFFFFFF);
        udp(false, 1, emitter->getLocalPort())->asBroadcastDriver()->createBroadcastLink()->send({});
        socketApi::setBroadcastAddress(socketApi::noAddress);
    }
    // The driver ends on another thread at its own pace, so its end has to be awaited.
    EXPECT_TRUE(waitUntil([] { return !core::detail::NetworkModules::isActive(); }));
}

} // namespace
} // namespace net::test
