/*
 * Puts a two-byte length before each outgoing message and uses it to cut the incoming bytes back
 * into messages. The driver writes the prefix and sends it below together with the packet, while
 * its links decode lengths with `ShortLength` and deliver whole messages upwards.
 */
#include "game/net/proxy/ReliableBoundary.h"

#include "cstl/ByteWriter.h"
#include "net/core/detail/LengthPrefixLink.h"
#include "net/core/detail/WrappingBaseWithLinks.h"
#include "ovs/Log.h"

namespace net::proxy {
namespace {

/// Decodes a length of two bytes, the high one first.
class ShortLength {
public:
    // Gives true when the second byte is in. The bytes 0x01 and 0x2C make the value 1 and then 1 *
    // 256 + 44 = 300.
    bool feed(std::byte byte) {
        _value = _value << 8 | std::to_integer<uint32_t>(byte);
        return ++_byteCount == sizeof(uint16_t);
    }

    uint32_t value() const { return _value; }

private:
    uint32_t _value = 0;
    size_t _byteCount = 0;
};

class ReliableBoundaryLink final : public core::detail::LengthPrefixLink<ShortLength> {
public:
    using LengthPrefixLink::LengthPrefixLink;

private:
    void onMessage(cstl::Bytes message) override {
        // What follows the end of the link in the same chunk is of no use to anybody.
        if (isOpen()) {
            deliverPackets(message);
        }
    }
};

class ReliableBoundary final : public core::detail::WrappingBaseWithLinks<ReliableBoundaryLink> {
public:
    ReliableBoundary(core::DriverPtr const& lower, uint32_t linkCount, mem::PoolPtr const& pool)
        : WrappingBaseWithLinks(lower, linkCount, lower->capabilities() | core::kCapBoundaries, pool) {}

    void send(core::SendTargetList* targets, core::PacketChain const& packet) override {
        size_t const size = packet.totalSize();
        // Must come before the cast to 16 bits, which would cut a larger size: 65537 bytes would
        // be announced as 1.
        if (fitsInFrame(size)) {
            std::byte prefix[sizeof(uint16_t)];
            cstl::ByteWriter(prefix, std::endian::big).write(static_cast<uint16_t>(size));
            sendBelow(targets, {prefix, &packet});
        }
    }
};

} // namespace

core::DriverPtr createReliableBoundary(core::DriverPtr const& lower, uint32_t linkCount,
                                       mem::PoolPtr const& pool) {
    // Tested here because the constructor already calls a method on `lower`.
    return lower ? core::Driver::create<ReliableBoundary>(pool, lower, linkCount) : nullptr;
}

bool fitsInFrame(size_t size) {
    if (size > maxMessageSize) {
        OVS_LOG_ERROR("net::proxy::ReliableBoundary")
            << "Message of " << size << " bytes is too long to send";
    }
    return size <= maxMessageSize;
}

} // namespace net::proxy
