#include "net/core/drivers/ReliableBoundary.h"

#include "cstl/ByteWriter.h"
#include "net/LenientVarint.h"
#include "net/core/detail/MessageAssembler.h"
#include "net/core/detail/WrappingBaseWithLinks.h"

namespace net::core::drivers {
namespace {

class ReliableBoundaryLink final : public detail::WrappingLink {
public:
    explicit ReliableBoundaryLink(Driver& driver) : WrappingLink(driver) {}

private:
    using Status = detail::MessageAssembler::Status;

    void onIncomingPackets(LinkPtr const&, cstl::Bytes chunk) override {
        while (!_hasLostTrack && _readLength(chunk)) {
            cstl::Bytes message;
            Status const status = _assembler.collect(chunk, _length.value(), driver().pool(), message);
            if (status == Status::Incomplete) {
                return;
            }
            _expectLength();
            if (status == Status::Complete) {
                deliverPackets(message);
            } else {
                _hasLostTrack = true;
                disconnect();
            }
        }
    }

    void onReset() override {
        _assembler.reset();
        _expectLength();
        _hasLostTrack = false;
    }

    /// False when the chunk ends before the length does.
    bool _readLength(cstl::Bytes& chunk) {
        while (!_hasLength && !chunk.empty()) {
            _hasLength = _length.feed(chunk.front());
            chunk = chunk.subspan(1);
        }
        return _hasLength;
    }

    void _expectLength() {
        _length = {};
        _hasLength = false;
    }

    LenientVarint<uint8_t> _length;
    bool _hasLength = false;
    bool _hasLostTrack = false; ///< a message was skipped, so the rest of the stream means nothing
    detail::MessageAssembler _assembler;
};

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
