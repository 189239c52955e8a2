#pragma once

#include "mem/PoolArray.h"
#include "net/core/Driver.h"
#include "net/core/detail/GenericIncomingLinksSource.h"

namespace net::core::drivers {

/// The in-process transport: what is sent on one end of a pair arrives at the other, inside the send and on
/// the sender's thread. The deliveries of one driver never overlap, and a processor may send from inside one.
/// That send is delivered at once, so it overtakes whatever the outer delivery has yet to pass on.
class Local final : public Driver,
                    public detail::GenericIncomingLinksSource,
                    public ext::LinksEmittingDriver,
                    public ext::StringAddressableDriver {
public:
    struct Ends {
        LinkPtr client;
        LinkPtr server;
    };

    Local(uint32_t pairCount, uint32_t gatherBufferSize, mem::PoolPtr const& pool);
    ~Local() override;

    /// Offers the server end of a new pair and gives the client end; null when all pairs are in use or nobody
    /// accepts. `processor`, if any, is on the client end before the server can send.
    LinkPtr connect(IncomingPacketsProcessor* processor);

    /// The address is ignored.
    LinkPtr connect(char const*) override { return connect(static_cast<IncomingPacketsProcessor*>(nullptr)); }

    /// Both ends of a new pair, offered to nobody; null when all pairs are in use.
    Ends createPair();

    void update() override {}
    thread::CriticalSection* deliveryLock() override { return &_lock; }

    /// A packet of several parts that exceeds the gather buffer is logged and dropped.
    void send(SendTargetList* targets, PacketChain const& packet) override;

    ext::LinksEmittingDriver* asLinksEmittingDriver() override { return this; }
    ext::StringAddressableDriver* asStringAddressableDriver() override { return this; }
    IncomingLinksSource* getIncomingLinksSource() override { return this; }
    void pollIncomingLinks() override {}

private:
    class LocalLink;
    struct LocalPair;

    bool startUp() override { return _isAllocated; }
    void _gatherAndDeliver(SendTargetList* targets, PacketChain const& packet);
    static void _deliver(SendTargetList* targets, cstl::Bytes bytes);

    /// Held while a pair is claimed and during every delivery.
    thread::CriticalSection _lock;
    mem::PoolArray<LocalPair> _pairs;
    mem::PoolArray<std::byte> _gatherBuffer;
    bool _isGatherBufferInUse = false;
    bool _isAllocated;
};

/// Null without memory.
cstl::RefPtr<Local> createLocal(uint32_t pairCount, uint32_t gatherBufferSize, mem::PoolPtr const& pool);

} // namespace net::core::drivers
