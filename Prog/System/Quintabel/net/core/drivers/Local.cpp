/*
 * Passes packets between the two ends of a pair by calling the peer's processors straight from
 * send(). Pairs sit in a fixed array: createPair() claims one by opening both ends, and it is free
 * again when both have been reset. One lock covers claims and deliveries, and it must be
 * re-entrant, because connect() calls createPair() under it and a processor may send during a
 * delivery.
 */
#include "net/core/drivers/Local.h"

#include "net/core/detail/GenericLink.h"
#include "ovs/Log.h"

namespace net::core::drivers {

class Local::LocalLink final : public detail::GenericLink {
public:
    LocalLink(Driver& driver, LocalLink* peer) : GenericLink(driver), peer(*peer) {}

    LocalLink& peer;

    LinkPtr open() {
        _state = LinkState::Open;
        return this;
    }

    LinkState state() const override { return _state; }

    void disconnect() override {
        if (!_tryEnd(LinkState::Disconnected)) {
            return;
        }
        // The peer is held first, or our own processors could free the pair and let somebody else claim it.
        LinkVisit const self(*this);
        LinkVisit const other(peer);
        // If both ends disconnect at once, this fails for a peer that has already ended itself,
        // and the peer's own disconnect() gives its notice.
        bool const hasEndedPeer = other && peer._tryEnd(LinkState::Broken);
        notifyDisconnected();
        if (hasEndedPeer) {
            peer.notifyDisconnected();
        }
    }

    int describe(char* text, size_t size) const override {
        constexpr char description[] = "net-core-drivers-local";
        // The size includes the terminator: the text has 22 characters, so 23 bytes are needed and
        // 22 is returned.
        if (size < sizeof(description)) {
            return -1;
        }
        std::memcpy(text, description, sizeof(description));
        return sizeof(description) - 1;
    }

private:
    void reset() override {
        clearProcessors();
        _state = LinkState::Unused;
    }

    bool _tryEnd(LinkState endState) {
        LinkState expected = LinkState::Open;
        // Only one caller can move a link out of `Open`, so its processors hear of the end once.
        return _state.compare_exchange_strong(expected, endState);
    }

    std::atomic<LinkState> _state = LinkState::Unused;
};

struct Local::LocalPair {
    // `client` isn't built yet when `server` is given its address, so the constructor may bind the
    // reference but not use it.
    explicit LocalPair(Driver& driver) : server(driver, &client), client(driver, &server) {}

    // One unused end is not enough: the other may still be held from the last connection, and
    // would become part of the new one.
    bool isFree() const { return server.state() == LinkState::Unused && client.state() == LinkState::Unused; }

    LocalLink server;
    LocalLink client;
};

Local::Local(uint32_t pairCount, uint32_t gatherBufferSize, mem::PoolPtr const& pool)
    : Driver(kCapBoundaries | kCapIntegrity | kCapOrdered | kCapReliable, pool),
      GenericIncomingLinksSource(0),
      _pairs(pool, pairCount, *this),
      _gatherBuffer(pool, gatherBufferSize),
      _isAllocated(_pairs.size() == pairCount && _gatherBuffer.size() == gatherBufferSize) {}

// Defined here because LocalPair is incomplete in the header.
Local::~Local() = default;

Local::Ends Local::createPair() {
    thread::ScopedLock lock(_lock);
    for (LocalPair& pair : _pairs) {
        if (pair.isFree()) {
            return {pair.client.open(), pair.server.open()};
        }
    }
    return {};
}

LinkPtr Local::connect(IncomingPacketsProcessor* processor) {
    // Held until the offer is over, so no other thread can deliver to the client end before its
    // processor is added.
    thread::ScopedLock lock(_lock);
    Ends ends = createPair();
    if (!ends.client) {
        return nullptr;
    }
    if (processor) {
        ends.client->addProcessor(processor);
    }
    LinkVisit const server(std::move(ends.server));
    return offerIncomingLink(server) ? ends.client : nullptr;
}

void Local::send(SendTargetList* targets, PacketChain const& packet) {
    thread::ScopedLock lock(_lock);
    // A packet in one piece is delivered from the sender's own bytes, without a copy.
    if (packet.prefix || packet.next) {
        _gatherAndDeliver(targets, packet);
    } else {
        _deliver(targets, packet.bytes);
    }
}

void Local::_gatherAndDeliver(SendTargetList* targets, PacketChain const& packet) {
    size_t const size = packet.totalSize();
    // This limit holds for nested sends too, although they use a buffer of their own.
    if (size > _gatherBuffer.size()) {
        OVS_LOG_ERROR("net::core::drivers::Local")
            << "dropping a packet of " << size << " bytes, the gather buffer holds " << _gatherBuffer.size();
        return;
    }
    // A send from inside a delivery must leave the packet that is being delivered alone.
    bool const isNested = std::exchange(_isGatherBufferInUse, true);
    mem::PoolArray<std::byte> const spare(pool(), isNested ? size : 0);
    std::span<std::byte> const buffer = isNested ? spare.span() : _gatherBuffer.span();
    // False when the pool had no room for the spare buffer; the packet is then dropped.
    if (buffer.size() >= size) {
        packet.copyTo(buffer.data());
        _deliver(targets, buffer.first(size));
    }
    // Puts back what was found: a nested send leaves the flag true for the outer one, which sets
    // it to false.
    _isGatherBufferInUse = isNested;
}

void Local::_deliver(SendTargetList* targets, cstl::Bytes bytes) {
    for (SendTargetList* target = targets; target; target = target->next) {
        // Checked for each target in turn, as a processor called for an earlier one may have
        // disconnected this link.
        if (target->link->isOpen()) {
            static_cast<LocalLink*>(target->link)->peer.deliverPackets(bytes);
        }
    }
}

cstl::RefPtr<Local> createLocal(uint32_t pairCount, uint32_t gatherBufferSize, mem::PoolPtr const& pool) {
    return Driver::create<Local>(pool, pairCount, gatherBufferSize);
}

} // namespace net::core::drivers
