#include "game/net/proxy/ReliableBoundary.h"

#include "net/core/detail/MessageAssembler.h"
#include "net/core/detail/WrappingBaseWithLinks.h"
#include "ovs/Log.h"

namespace net::proxy {
namespace {

constexpr size_t prefixSize = 2;

class ReliableBoundaryLink final : public core::detail::WrappingLink {
public:
    explicit ReliableBoundaryLink(core::Driver& driver) : WrappingLink(driver) {}

private:
    using Status = core::detail::MessageAssembler::Status;

    void onIncomingPackets(core::LinkPtr const&, cstl::Bytes chunk) override {
        // What follows the end of the link in the same chunk is of no use to anybody.
        while (isOpen() && _readPrefix(chunk)) {
            cstl::Bytes message;
            switch (_assembler.collect(chunk, _length, driver().pool(), message)) {
            case Status::Incomplete:
                return;
            case Status::OutOfMemory:
                disconnect();
                return;
            case Status::Complete:
                _expectPrefix();
                deliverPackets(message);
            }
        }
    }

    void onReset() override {
        _assembler.reset();
        _expectPrefix();
    }

    /// False when the chunk ends before the prefix does.
    bool _readPrefix(cstl::Bytes& chunk) {
        for (; _prefixBytesRead < prefixSize && !chunk.empty(); chunk = chunk.subspan(1)) {
            _length = _length << 8 | std::to_integer<size_t>(chunk.front());
            ++_prefixBytesRead;
        }
        return _prefixBytesRead == prefixSize;
    }

    void _expectPrefix() {
        _length = 0;
        _prefixBytesRead = 0;
    }

    size_t _length = 0;
    size_t _prefixBytesRead = 0;
    core::detail::MessageAssembler _assembler;
};

class ReliableBoundary final : public core::detail::WrappingBaseWithLinks<ReliableBoundaryLink> {
public:
    ReliableBoundary(core::DriverPtr const& lower, uint32_t linkCount, mem::PoolPtr const& pool)
        : WrappingBaseWithLinks(lower, linkCount, lower->capabilities() | core::kCapBoundaries, pool) {}

    void send(core::SendTargetList* targets, core::PacketChain const& packet) override {
        size_t const size = packet.totalSize();
        if (fitsInFrame(size)) {
            std::byte const prefix[prefixSize] = {static_cast<std::byte>(size >> 8),
                                                  static_cast<std::byte>(size)};
            sendBelow(targets, {prefix, &packet});
        }
    }
};

} // namespace

core::DriverPtr createReliableBoundary(core::DriverPtr const& lower, uint32_t linkCount,
                                       mem::PoolPtr const& pool) {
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
