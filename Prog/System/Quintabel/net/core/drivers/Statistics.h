#pragma once

#include "net/core/detail/WrappingBaseWithLinks.h"

namespace net::core::drivers {

class StatisticsLink final : public detail::WrappingLink {
public:
    explicit StatisticsLink(Driver& driver) : WrappingLink(driver) {}

    uint32_t nextSendSequence() { return ++_sendSequence; }

private:
    void onIncomingPackets(LinkPtr const& link, cstl::Bytes packet) override;
    void onReset() override;

    std::atomic<uint32_t> _sendSequence = 0;
    uint32_t _lastReceivedSequence = 0;
};

/// Measures the path below it by sending a sequence number and a checksum with each packet. It only counts:
/// damaged, late and repeated packets are delivered like the rest. The peer needs it at the same place.
class Statistics final : public detail::WrappingBaseWithLinks<StatisticsLink> {
public:
    /// Totals over all links since the driver was made. Bytes are those of payloads.
    struct Counters {
        std::atomic<uint32_t> duplicatePackets = 0;
        std::atomic<uint32_t> latePackets = 0;
        std::atomic<uint32_t> corruptPackets = 0;
        std::atomic<uint32_t> lostPackets = 0;     ///< gaps in the sequence, even if they arrive later
        std::atomic<uint32_t> receivedPackets = 0; ///< intact and in order
        std::atomic<uint32_t> sentPackets = 0;
        std::atomic<uint32_t> sentBytes = 0;
        std::atomic<uint32_t> receivedBytes = 0;
        std::atomic<uint32_t> corruptBytes = 0;
        std::atomic<uint32_t> lateBytes = 0;
        std::atomic<uint32_t> duplicateBytes = 0;
    };

    Statistics(DriverPtr const& lower, uint32_t linkCount, mem::PoolPtr const& pool)
        : WrappingBaseWithLinks(lower, linkCount, lower->capabilities(), pool) {}

    /// Any thread may read them.
    Counters const& counters() const { return _counters; }

    void send(SendTargetList* targets, PacketChain const& packet) override;

private:
    friend class StatisticsLink;

    Counters _counters;
};

/// Null without memory or `lower`.
cstl::RefPtr<Statistics> createStatistics(DriverPtr const& lower, uint32_t linkCount,
                                          mem::PoolPtr const& pool);

} // namespace net::core::drivers
