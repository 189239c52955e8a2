#include "net/core/PacketChain.h"

#include "cstl/Crc32.h"

namespace net::core {

size_t PacketChain::totalSize() const {
    size_t size = 0;
    forEachPart([&](cstl::Bytes part) { size += part.size(); });
    return size;
}

uint32_t PacketChain::crc32() const {
    uint32_t state;
    crc32Init(state);
    forEachPart([&](cstl::Bytes part) { crc32Update(state, part.data(), part.size()); });
    return crc32Final(state);
}

void PacketChain::copyTo(std::byte* destination) const {
    forEachPart([&](cstl::Bytes part) { destination = std::ranges::copy(part, destination).out; });
}

} // namespace net::core
