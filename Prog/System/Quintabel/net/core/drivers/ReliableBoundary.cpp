#include "net/core/drivers/ReliableBoundary.h"

#include "cstl/ByteWriter.h"
#include "net/LenientVarint.h"
#include "net/core/detail/LengthPrefixLink.h"
#include "net/core/detail/WrappingBaseWithLinks.h"

namespace net::core::drivers {
namespace {

using ReliableBoundaryLink = detail::LengthPrefixLink<LenientVarint<uint8_t>>;

class ReliableBoundary final : public detail::WrappingBaseWithLinks<ReliableBoundaryLink> {
public:
    ReliableBoundary(DriverPtr const& lower, uint32_t linkCount, mem::PoolPtr const& pool)
        : WrappingBaseWithLinks(lower, linkCount, lower->capabilities() | kCapBoundaries, pool) {}

    void send(SendTargetList* targets, PacketChain const& packet) override {
        std::byte length[cstl::maxVarint32Size];
        cstl::ByteWriter writer(length);
        writer.writeVarint(static_cast<uint32_t>(packet.totalSize()));
        sendBelow(targets, {writer.written(), &packet});
    }
};

} // namespace

DriverPtr createReliableBoundary(DriverPtr const& lower, uint32_t linkCount, mem::PoolPtr const& pool) {
    return lower ? Driver::create<ReliableBoundary>(pool, lower, linkCount) : nullptr;
}

} // namespace net::core::drivers
