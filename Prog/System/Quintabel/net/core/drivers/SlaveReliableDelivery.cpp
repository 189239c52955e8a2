#include "net/core/drivers/SlaveReliableDelivery.h"

#include "net/LenientVarint.h"
#include "net/core/detail/GenericLightweight.h"
#include "net/core/drivers/reliable/GuaranteedStream.h"
#include "ovs/Log.h"

namespace net::core::drivers {
namespace {

using detail::GenericLightweight;
using StreamPtr = cstl::RefPtr<GuaranteedStream>;

constexpr char const* logChannel = "net::core::drivers::SlaveReliableDelivery";

/// A received datagram, taken apart.
struct Datagram {
    /// The acknowledgement and the length of an empty guaranteed part.
    static constexpr size_t minimumSize = sizeof(uint32_t) + 1;

    explicit Datagram(cstl::Bytes bytes) {
        cstl::ByteReader reader(bytes, std::endian::big);
        acknowledgement = reader.read<uint32_t>();
        guaranteedSize = readLenientVarint(reader);
        guaranteed = reader.readBytes(guaranteedSize);
        payload = reader.rest();
        isComplete = reader.ok();
    }

    uint32_t acknowledgement;
    uint32_t guaranteedSize;
    cstl::Bytes guaranteed; ///< a stream position and the block that starts there, or nothing
    cstl::Bytes payload;
    bool isComplete;
};

/// What master and slave have in common: the stream, and what a failure does.
class PairMember : public GenericLightweight {
public:
    void send(SendTargetList* targets, PacketChain const& packet) final {
        if (targets && lower()->isOpen()) {
            _disconnectOn(transmit(packet));
        }
    }

protected:
    PairMember(LinkPtr const& lower, StreamPtr stream, uint32_t addedCapabilities, mem::PoolPtr const& pool)
        : GenericLightweight(lower, addedCapabilities, pool), _stream(std::move(stream)) {}

    GuaranteedStream& stream() const { return *_stream; }

    /// Both give the reason for disconnecting, or null.
    virtual char const* transmit(PacketChain const& packet) = 0;
    virtual char const* receive(cstl::Bytes bytes) = 0;

private:
    void onIncomingPackets(LinkPtr const&, cstl::Bytes bytes) final {
        if (lower()->isOpen()) {
            _disconnectOn(receive(bytes));
        }
    }

    void _disconnectOn(char const* failure) {
        if (failure) {
            OVS_LOG_ERROR(logChannel) << failure;
            lower()->disconnect();
        }
    }

    StreamPtr const _stream;
};

class MasterLink final : public PairMember {
public:
    MasterLink(LinkPtr const& lower, StreamPtr const& stream, mem::PoolPtr const& pool)
        : PairMember(lower, stream, 0, pool) {}

private:
    char const* transmit(PacketChain const& packet) override {
        stream().sendWith(packet, lower());
        return nullptr;
    }

    char const* receive(cstl::Bytes bytes) override {
        if (bytes.size() < Datagram::minimumSize) {
            return "master incoming message too small, disconnecting";
        }
        Datagram const datagram(bytes);
        if (!datagram.isComplete) {
            return "master data if beoynd of packet, disconnecting";
        }
        ownLink().deliverPackets(datagram.payload);
        return nullptr;
    }
};

class SlaveLink final : public PairMember {
public:
    SlaveLink(LinkPtr const& lower, StreamPtr const& stream, mem::PoolPtr const& pool)
        : PairMember(lower, stream, kCapOrdered | kCapReliable, pool) {}

private:
    char const* transmit(PacketChain const& packet) override { return stream().store(packet); }

    char const* receive(cstl::Bytes bytes) override {
        if (bytes.size() < Datagram::minimumSize) {
            return "incoming message too small, disconnecting";
        }
        Datagram const datagram(bytes);
        if (datagram.guaranteedSize > 0 && datagram.guaranteedSize <= sizeof(uint32_t)) {
            return "invalid guaranteed block header (too small), disconnecting";
        }
        if (!datagram.isComplete) {
            return "invalid guaranteed block header (too big), disconnecting";
        }
        if (char const* const failure = stream().acknowledge(datagram.acknowledgement)) {
            return failure;
        }
        return datagram.guaranteed.empty() ? nullptr : _receiveBlock(datagram.guaranteed);
    }

    char const* _receiveBlock(cstl::Bytes guaranteed) {
        cstl::ByteReader header(guaranteed, std::endian::big);
        uint32_t const position = header.read<uint32_t>();
        cstl::Bytes const block = header.rest();
        if (char const* const failure = stream().checkBlock(position, block.size())) {
            return failure;
        }
        // A message counts as received only at its own turn. Over a loopback a processor's answer can bring
        // the next datagram at once, which then delivers the rest of this block before its own news.
        while (true) {
            cstl::Bytes const news = stream().unreceivedPart(position, block);
            if (news.empty()) {
                return nullptr;
            }
            cstl::ByteReader reader(news);
            cstl::Bytes const message = reader.readBytes(readLenientVarint(reader));
            if (!reader.ok()) {
                return "too big guaranteed message, disconnecting";
            }
            stream().markReceived(news.size() - reader.rest().size());
            ownLink().deliverPackets(message);
        }
    }
};

LinkPair fail(char const* reason) {
    OVS_LOG_ERROR(logChannel) << reason;
    return {};
}

} // namespace

LinkPair createSlaveReliableDelivery(LinkPtr const& lower, uint32_t ringSize, mem::PoolPtr const& pool) {
    thread::CriticalSection* const deliveryLock = lower ? lower->driver().deliveryLock() : nullptr;
    StreamPtr const stream = mem::create<GuaranteedStream>(pool, ringSize, deliveryLock, pool);
    if (!stream || stream->ringSize() != ringSize) {
        return fail("failed to allocate shared data");
    }
    // The slave listens first, so a datagram's guaranteed messages arrive before its master payload.
    LinkPtr const slave = GenericLightweight::createLink<SlaveLink>(pool, lower, stream);
    if (!slave) {
        return fail("failed to allocate slave link");
    }
    LinkPtr const master = GenericLightweight::createLink<MasterLink>(pool, lower, stream);
    return master ? LinkPair{master, slave} : fail("failed to allocate master link");
}

} // namespace net::core::drivers
