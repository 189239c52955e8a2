/*
 * Runs the peer search over real UDP sockets on loopback. The fixture points broadcasts there and
 * captures the log, by which the tests tell one kind of failure from another. One test lets two
 * searches with the same pair of ports find each other; the other puts a scripted peer beside a
 * single search and varies its answer and the timing.
 */
#include "game/net/dummylobby/DummyLobby.h"

#include "net/core/drivers/PosixUdp.h"
#include "net/core/drivers/Signature.h"
#include "net/core/socketApi.h"
#include "tests/support/links/LinkAcceptor.h"
#include "tests/support/log/LogCapture.h"

#include <gtest/gtest.h>

#include <future>

using namespace net::core;
using net::dummylobby::findPeer;
using net::dummylobby::Timing;

namespace {

class DummyLobby : public testing::Test {
protected:
    // This address is shared by the whole process, so the destructor has to reset it for later
    // tests. 0x7FFFFFFF is 127.255.255.255.
    DummyLobby() { socketApi::setBroadcastAddress(loopbackBroadcast); }
    ~DummyLobby() override { socketApi::setBroadcastAddress(socketApi::noAddress); }

    static DriverPtr openPort() { return drivers::createPosixUdp(true, 4, 0, 0, getDefaultPool()); }
    static uint16_t portOf(DriverPtr const& driver) {
        return driver->asLinksEmittingDriver()->getLocalPort();
    }

    /// Searches beside a peer that answers every packet with `answer`.
    static bool findsPeerThatSays(std::string const& answer, Timing const& timing) {
        DriverPtr const checked = wrapForCapabilities(openPort(), kCapIntegrity, 4, getDefaultPool());
        support::LinkAcceptor const peer(
            drivers::createSignature(checked, 4, "net::dummylobby", getDefaultPool()),
            [&](LinkPtr const& link, std::string const&) { link->send(cstl::asBytes(answer)); });
        uint16_t ownPort = 0;
        uint16_t peerPort = peer.port();
        bool isHigher;
        return findPeer(ownPort, peerPort, isHigher, timing);
    }

    static constexpr uint32_t loopbackBroadcast = 0x7FFFFFFF;
    support::LogCapture log;
};

} // namespace

TEST_F(DummyLobby, TwoProgramsOnOneMachineFindEachOtherAndTakeDifferentRoles) {
    DriverPtr first = openPort();
    DriverPtr second = openPort();
    auto const search = [portA = portOf(first), portB = portOf(second)]() mutable {
        bool isHigher = false;
        return findPeer(portA, portB, isHigher, {.confirmationLength = 1000}) ? std::optional(isHigher)
                                                                              : std::nullopt;
    };
    // `first` and `second` still hold both ports, so the search can't open its own.
    EXPECT_FALSE(std::async(search).get());
    EXPECT_TRUE(log.contains("Failed to create driver"));

    // Both ports must be free before the searches start. `std::async` copies `search`, so each run
    // has its own port variables.
    first = second = nullptr;
    auto one = std::async(std::launch::async, search);
    auto other = std::async(std::launch::async, search);
    // A failed search counts as true, so two failures add up to 2 and not to 1.
    EXPECT_EQ(one.get().value_or(true) + other.get().value_or(true), 1) << log.text();
    EXPECT_EQ(log.count("Found connection candidate at 127."), 2u);
}

TEST_F(DummyLobby, TakesOnlyAPeerThatCountsFarEnoughAndStays) {
    auto const message = [](char const* count) {
        return support::fromHex("0000000000000001" + std::string(count));
    };
    Timing const brief{.attemptCount = 1, .attemptLength = 400, .confirmationLength = 50};
    Timing const strict{
        .attemptCount = 1, .attemptLength = 400, .silenceLimit = 50, .confirmationLength = 2000};

    // A count of 10 is enough and 9 is not. With one byte less, 15 instead of 16, even 10 is
    // refused.
    EXPECT_TRUE(findsPeerThatSays(message("0000000A 00000000"), {.confirmationLength = 50}));
    EXPECT_FALSE(findsPeerThatSays(message("00000009 00000000"), brief));
    EXPECT_FALSE(findsPeerThatSays(message("0000000A 000000"), brief)) << "a short packet";
    // The peer repeats the same 10, which passed above with the shorter confirmation.
    EXPECT_FALSE(findsPeerThatSays(message("0000000A 00000000"), strict)) << "its count stands still";
    EXPECT_EQ(log.count("Failed to connect"), 3u);
}
