#include "net/core/drivers/OutTrafficShaper.h"

#include "net/core/detail/WrappingBaseWithLinks.h"

namespace net::core::drivers {
namespace {

constexpr uint64_t microsecondsPerSecond = 1'000'000;

class OutTrafficShaperLink final : public detail::WrappingLink {
public:
    explicit OutTrafficShaperLink(Driver& driver) : WrappingLink(driver) {}

    /// Starts a rest of `duration`, unless the last one is still going on.
    bool tryStartRest(int64_t now, int64_t duration) {
        int64_t nextSendTime = _nextSendTime;
        while (now >= nextSendTime) {
            if (_nextSendTime.compare_exchange_weak(nextSendTime, now + duration)) {
                return true;
            }
        }
        return false;
    }

private:
    void onAttach() override { _nextSendTime = 0; }

    void onIncomingPackets(LinkPtr const&, cstl::Bytes packet) override {
        if (isOpen()) {
            deliverPackets(packet);
        }
    }

    std::atomic<int64_t> _nextSendTime = 0;
};

class OutTrafficShaper final : public detail::WrappingBaseWithLinks<OutTrafficShaperLink> {
public:
    OutTrafficShaper(DriverPtr const& lower, uint32_t linkCount, uint32_t bytesPerSecond, Clock clock,
                     mem::PoolPtr const& pool)
        : WrappingBaseWithLinks(lower, linkCount, lower->capabilities() & ~kCapReliable, pool),
          _bytesPerSecond(bytesPerSecond),
          _clock(clock) {}

    void send(SendTargetList* targets, PacketChain const& packet) override {
        auto const rest = static_cast<int64_t>(packet.totalSize() * microsecondsPerSecond / _share());
        for (SendTargetList* target = targets; target; target = target->next) {
            OutTrafficShaperLink& link = linkOf(*target);
            if (link.isOpen() && link.tryStartRest(_clock(), rest)) {
                link.lower().send(packet);
            }
        }
    }

private:
    /// Bytes per second for each open link, and never 0.
    uint32_t _share() const {
        auto const openCount = static_cast<uint32_t>(std::ranges::count_if(links(), &Link::isOpen));
        return std::max(1u, _bytesPerSecond / std::max(1u, openCount));
    }

    uint32_t const _bytesPerSecond;
    Clock const _clock;
};

} // namespace

DriverPtr createOutTrafficShaper(DriverPtr const& lower, uint32_t linkCount, uint32_t bytesPerSecond,
                                 mem::PoolPtr const& pool, Clock clock) {
    return lower ? Driver::create<OutTrafficShaper>(pool, lower, linkCount, bytesPerSecond, clock) : nullptr;
}

} // namespace net::core::drivers
