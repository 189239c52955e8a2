/*
 * Feeds random packets from the raw end of a local pair into each layer in turn, with an rpc
 * group, a time client and a time server on top of it. Nothing may crash, and the speaker must not
 * record a call. A fresh pair and fresh users are made for every connection, while a layer's
 * driver lives through all of its 300.
 */
#include "mem/CreatePool.h"
#include "net/core/drivers/LightweightSyncRcv.h"
#include "net/core/drivers/MultiMessage.h"
#include "net/core/drivers/OutTrafficShaper.h"
#include "net/core/drivers/ReliableBoundary.h"
#include "net/core/drivers/ReliableContent.h"
#include "net/core/drivers/Signature.h"
#include "net/core/drivers/SlaveReliableDelivery.h"
#include "net/core/drivers/Statistics.h"
#include "net/core/drivers/Timeout.h"
#include "net/rpc/groups/ViaSingleLink.h"
#include "net/time/SynchronizerClient.h"
#include "net/time/SynchronizerServer.h"
#include "tests/net/NetTest.h"
#include "tests/net/Speaker.h"

#include <random>

namespace net::test {
namespace {

struct NeverKeep final : FlushPolicy {
    Decision decide(uint32_t, PacketChain const&, uint32_t) override { return Decision::SendTogether; }
};

/// In a block of exactly its size, so that a sanitizer sees any read past it. Bytes that make lengths very
/// small or very large are favoured.
std::vector<std::byte> garbage(std::mt19937& random) {
    std::vector<std::byte> bytes(random() % 40);
    for (std::byte& byte : bytes) {
        // Half of the bytes become 0, a sixth 0xFF, a sixth lie below 8 and a sixth are arbitrary.
        // Lengths run from 0 to 39.
        uint32_t const choices[] = {
            0, 0, 0, 0xFF, static_cast<uint32_t>(random() % 8), static_cast<uint32_t>(random())};
        byte = static_cast<std::byte>(choices[random() % std::size(choices)]);
    }
    return bytes;
}

TEST(Garbage, CrashesNoLayerAndRunsNoMethodAboveIt) {
    Wire wire;
    NeverKeep policy;
    // Caps what the boundary layer can take when garbage announces a long message, so the common
    // pool is not drained.
    mem::PoolPtr bounded;
    mem::createBufferPool(bounded, "bounded", 1 << 17, pool(), true);
    // The returned function keeps its own reference to the driver, which therefore lives as long
    // as the list below.
    auto const through = [](DriverPtr layer) {
        return [layer](LinkPtr const& lower) { return layer->asWrappingDriver()->wrap(lower); };
    };
    std::function<LinkPtr(LinkPtr const&)> const layers[] = {
        through(createReliableBoundary(wire.local, 1, bounded)),
        through(createReliableContent(wire.local, 1, pool())),
        through(createSignature(wire.local, 1, "tag", pool())),
        through(createMultiMessage(wire.local, 1, 64, policy, pool())),
        through(createOutTrafficShaper(wire.local, 1, 1000, pool())),
        through(createStatistics(wire.local, 1, pool())),
        through(createTimeout(wire.local, 1, {.silenceTimeoutMs = UINT32_MAX}, pool())),
        [](LinkPtr const& lower) { return createLightweightSignature(lower, 0u, pool()); },
        [](LinkPtr const& lower) { return createLightweightSyncRcv(lower, 4096); },
        [](LinkPtr const& lower) { return createSlaveReliableDelivery(lower, 64, pool()).master; },
        [](LinkPtr const& lower) { return createSlaveReliableDelivery(lower, 64, pool()).slave; },
    };

    // A fixed seed makes a failing sequence repeatable.
    std::mt19937 random(11);
    for (auto const& layer : layers) {
        for (int connection = 0; connection < 300; ++connection) {
            Local::Ends const ends = wire.local->createPair();
            rpc::groups::ViaSingleLink group(1, layer(ends.client), true);
            Speaker speaker(&group);
            // Client and server share the group's link, so whatever a layer lets through can reach
            // their parsing as well.
            time::SynchronizerClient client(group.link(), 3);
            time::SynchronizerServer server(1);
            server.addLink(group.link());
            for (int packet = 0; packet < 10; ++packet) {
                ends.server->send(garbage(random));
                // Updating and reading the clock after each packet also exercises the state that
                // the garbage left behind.
                group.link()->driver().update();
                client.now();
            }
            ASSERT_EQ(speaker.calls, Speaker::Calls());
        }
    }
}

} // namespace
} // namespace net::test
