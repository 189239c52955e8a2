#include "net/core/drivers/ReliableContent.h"

#include "net/core/detail/BigEndianWord.h"
#include "net/core/detail/WrappingBaseWithLinks.h"

namespace net::core::drivers {
namespace {

using detail::BigEndianWord;

class ReliableContentLink final : public detail::WrappingLink {
public:
    explicit ReliableContentLink(Driver& driver) : WrappingLink(driver) {}

private:
    void onIncomingPackets(LinkPtr const&, cstl::Bytes packet) override {
        if (!isOpen() || packet.size() < BigEndianWord::size) {
            return;
        }
        PacketChain const payload{packet.subspan(BigEndianWord::size)};
        if (BigEndianWord(payload.crc32()).startsPacket(packet)) {
            deliverPackets(payload.bytes);
        }
    }
};

class ReliableContent final : public detail::WrappingBaseWithLinks<ReliableContentLink> {
public:
    ReliableContent(DriverPtr const& lower, uint32_t linkCount, mem::PoolPtr const& pool)
        : WrappingBaseWithLinks(lower, linkCount, lower->capabilities() | kCapIntegrity, pool) {}

    void send(SendTargetList* targets, PacketChain const& packet) override {
        BigEndianWord const checksum(packet.crc32());
        sendBelow(targets, {checksum.bytes(), &packet});
    }
};

} // namespace

DriverPtr createReliableContent(DriverPtr const& lower, uint32_t linkCount, mem::PoolPtr const& pool) {
    return lower ? Driver::create<ReliableContent>(pool, lower, linkCount) : nullptr;
}

} // namespace net::core::drivers
