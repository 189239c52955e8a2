#include "net/core/drivers/reliable/GuaranteedStream.h"

#include "cstl/ByteWriter.h"
#include "cstl/Varint.h"
#include "net/LenientVarint.h"
#include "net/core/detail/SendLock.h"
#include "net/core/drivers/PosixUdp.h"

namespace net::core::drivers {
namespace {

constexpr size_t maxHeaderSize = sizeof(uint32_t) + cstl::maxVarint32Size + sizeof(uint32_t);
/// For what the layers between us and the socket add.
constexpr size_t reservedForLayers = 64;
constexpr size_t maxContentSize = maxDatagramSize - maxHeaderSize - reservedForLayers;

} // namespace

char const* GuaranteedStream::store(PacketChain const& message) {
    size_t const size = message.totalSize();
    std::byte length[cstl::maxVarint64Size];
    cstl::ByteWriter writer(length);
    writer.writeVarint(size);

    if (writer.position() + size > maxContentSize) {
        return "a guaranteed message is too long for a datagram";
    }
    thread::ScopedLock lock(_lock);
    _dropAcknowledged();
    // Positions must not wrap, so the end of their range limits the room too.
    size_t const room = std::min<size_t>(_ring.size(), UINT32_MAX - _sentBase) - _used();
    if (writer.position() > room) {
        return "failed to store guaranteed block size";
    }
    if (size > room - writer.position()) {
        return "failed to store guaranteed block data";
    }
    PacketChain{writer.written(), &message}.forEachPart([this](cstl::Bytes part) { _append(part); });
    return nullptr;
}

void GuaranteedStream::_append(cstl::Bytes bytes) {
    size_t const end = (_oldest + _used()) % _ring.size();
    size_t const beforeWrap = std::min(bytes.size(), _ring.size() - end);
    std::ranges::copy(bytes.first(beforeWrap), _ring.data() + end);
    std::ranges::copy(bytes.subspan(beforeWrap), _ring.data());
    _sentEnd += static_cast<uint32_t>(bytes.size());
}

void GuaranteedStream::sendWith(PacketChain const& payload, detail::LowerLink const& link) {
    // Held during the send, which reads straight from the ring.
    detail::SendLock const lock(_lock);
    _dropAcknowledged();
    size_t const size = _fittingSize(maxContentSize - std::min(payload.totalSize(), maxContentSize));
    std::byte header[maxHeaderSize];
    cstl::ByteWriter writer(header, std::endian::big);
    writer.write(_received.load());
    if (size == 0) {
        writer.writeVarint(0);
    } else {
        writer.writeVarint(sizeof(_sentBase) + size).write(_sentBase);
    }

    size_t const beforeWrap = std::min(size, _ring.size() - _oldest);
    PacketChain const newer{_ring.span().first(size - beforeWrap), &payload};
    PacketChain const older{_ring.span().subspan(_oldest, beforeWrap), &newer};
    link.send({writer.written(), &older});
}

size_t GuaranteedStream::_fittingSize(size_t room) const {
    room = std::min(room, _used());
    size_t end = 0;
    for (size_t next = 0; next < room;) {
        LenientVarint<> length;
        bool hasLength = false;
        while (next < room && !hasLength) {
            hasLength = length.feed(_ring[(_oldest + next++) % _ring.size()]);
        }
        if (!hasLength || length.value() > room - next) {
            break;
        }
        next += length.value();
        end = next;
    }
    return end;
}

void GuaranteedStream::_dropAcknowledged() {
    uint32_t const position = _acknowledged;
    if (position > _sentBase) {
        _oldest = (_oldest + (position - _sentBase)) % _ring.size();
        _sentBase = position;
    }
}

char const* GuaranteedStream::acknowledge(uint32_t position) {
    if (position > _sentEnd) {
        return "remote side confirmed data that was never sent, disconnecting";
    }
    _acknowledged = std::max(_acknowledged.load(), position);
    return nullptr;
}

char const* GuaranteedStream::checkBlock(uint32_t position, size_t size) const {
    if (position > _received) {
        return "incoming data with gap - disconnecting";
    }
    if (size > UINT32_MAX - position) {
        return "invalid guaranteed block header (too big), disconnecting";
    }
    return nullptr;
}

cstl::Bytes GuaranteedStream::unreceivedPart(uint32_t position, cstl::Bytes block) const {
    return block.subspan(std::min<size_t>(_received - position, block.size()));
}

} // namespace net::core::drivers
