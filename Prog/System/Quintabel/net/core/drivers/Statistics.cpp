#include "net/core/drivers/Statistics.h"

#include "cstl/ByteWriter.h"

namespace net::core::drivers {

void StatisticsLink::onIncomingPackets(LinkPtr const&, cstl::Bytes packet) {
    cstl::ByteReader reader(packet, std::endian::big);
    uint32_t const checkWord = reader.read<uint32_t>();
    uint32_t const sequence = reader.read<uint32_t>();
    if (!reader.ok()) {
        return;
    }
    PacketChain const payload{reader.rest()};
    auto const count = [&](std::atomic<uint32_t>& packets, std::atomic<uint32_t>& bytes) {
        ++packets;
        bytes += static_cast<uint32_t>(payload.bytes.size());
    };

    Statistics::Counters& counters = static_cast<Statistics&>(driver())._counters;
    if ((payload.crc32() ^ sequence) != checkWord) {
        count(counters.corruptPackets, counters.corruptBytes);
    } else if (sequence == _lastReceivedSequence) {
        count(counters.duplicatePackets, counters.duplicateBytes);
    } else if (sequence < _lastReceivedSequence) {
        count(counters.latePackets, counters.lateBytes);
    } else {
        count(counters.receivedPackets, counters.receivedBytes);
        counters.lostPackets += sequence - 1 - std::exchange(_lastReceivedSequence, sequence);
    }
    deliverPackets(payload.bytes);
}

void StatisticsLink::onReset() {
    _sendSequence = 0;
    _lastReceivedSequence = 0;
}

void Statistics::send(SendTargetList* targets, PacketChain const& packet) {
    uint32_t const checksum = packet.crc32();
    auto const size = static_cast<uint32_t>(packet.totalSize());
    for (SendTargetList* target = targets; target; target = target->next) {
        StatisticsLink& link = linkOf(*target);
        uint32_t const sequence = link.nextSendSequence();
        std::byte header[2 * sizeof(uint32_t)];
        cstl::ByteWriter(header, std::endian::big).write(checksum ^ sequence).write(sequence);
        link.lower().send({header, &packet});
        _counters.sentBytes += size;
        ++_counters.sentPackets;
    }
}

cstl::RefPtr<Statistics> createStatistics(DriverPtr const& lower, uint32_t linkCount,
                                          mem::PoolPtr const& pool) {
    return lower ? Driver::create<Statistics>(pool, lower, linkCount) : nullptr;
}

} // namespace net::core::drivers
