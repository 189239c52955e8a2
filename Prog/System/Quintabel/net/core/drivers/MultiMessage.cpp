#include "net/core/drivers/MultiMessage.h"

#include "net/core/detail/BigEndianWord.h"
#include "net/core/detail/SendLock.h"
#include "net/core/detail/WrappingBaseWithLinks.h"

namespace net::core::drivers {
namespace {

using Decision = FlushPolicy::Decision;

class MultiMessageLink final : public detail::WrappingLink {
public:
    explicit MultiMessageLink(Driver& driver) : WrappingLink(driver) {}

    bool allocateBuffer(size_t size) {
        _buffer = mem::PoolArray<std::byte>(driver().pool(), size);
        return _buffer.size() == size;
    }

    /// `frame` is the length node, and the message is what follows it.
    void pack(PacketChain const& frame, FlushPolicy& policy) {
        thread::CriticalSection* const deliveryLock = driver().deliveryLock();
        detail::SendLock const lock(deliveryLock ? *deliveryLock : _lock);
        if (_isFlushing) {
            // Over a loopback we get here from inside our own flush, while the buffer is being read.
            lower().send(frame);
            return;
        }
        auto const size = static_cast<uint32_t>(frame.totalSize());
        switch (_feasible(policy.decide(_used, *frame.next, size), size)) {
        case Decision::FlushThenAppend:
            _flush(nullptr);
            [[fallthrough]];
        case Decision::Append:
            frame.copyTo(_buffer.data() + _used);
            _used += size;
            break;
        case Decision::SendTogether:
            _flush(&frame);
            break;
        case Decision::SendSeparately:
            _flush(nullptr);
            lower().send(frame);
            break;
        }
    }

private:
    void onIncomingPackets(LinkPtr const&, cstl::Bytes packet) override {
        cstl::ByteReader reader(packet, std::endian::big);
        while (!reader.atEnd()) {
            cstl::Bytes const message = reader.readBytes(reader.read<uint32_t>());
            if (reader.ok()) {
                deliverPackets(message);
            }
        }
    }

    void onReset() override { _used = 0; }

    Decision _feasible(Decision decision, size_t size) const {
        bool const overflows = (decision == Decision::Append && size > _buffer.size() - _used) ||
                               (decision == Decision::FlushThenAppend && size > _buffer.size());
        return overflows ? Decision::SendSeparately : decision;
    }

    void _flush(PacketChain const* tail) {
        _isFlushing = true;
        lower().send({_buffer.span().first(_used), tail});
        _isFlushing = false;
        _used = 0;
    }

    thread::CriticalSection _lock;
    mem::PoolArray<std::byte> _buffer;
    uint32_t _used = 0;
    bool _isFlushing = false;
};

class MultiMessage final : public detail::WrappingBaseWithLinks<MultiMessageLink> {
public:
    MultiMessage(DriverPtr const& lower, uint32_t linkCount, uint32_t bufferSize, FlushPolicy& policy,
                 mem::PoolPtr const& pool)
        : WrappingBaseWithLinks(lower, linkCount, lower->capabilities() | kCapIntegrity, pool),
          _bufferSize(bufferSize),
          _policy(policy) {}

    void send(SendTargetList* targets, PacketChain const& message) override {
        detail::BigEndianWord const length(static_cast<uint32_t>(message.totalSize()));
        for (SendTargetList* target = targets; target; target = target->next) {
            linkOf(*target).pack({length.bytes(), &message}, _policy);
        }
    }

private:
    bool startUp() override {
        return WrappingBaseWithLinks::startUp() &&
               std::ranges::all_of(links(), [this](auto& link) { return link.allocateBuffer(_bufferSize); });
    }

    uint32_t const _bufferSize;
    FlushPolicy& _policy;
};

} // namespace

DriverPtr createMultiMessage(DriverPtr const& lower, uint32_t linkCount, uint32_t bufferSize,
                             FlushPolicy& policy, mem::PoolPtr const& pool) {
    return lower ? Driver::create<MultiMessage>(pool, lower, linkCount, bufferSize, policy) : nullptr;
}

} // namespace net::core::drivers
