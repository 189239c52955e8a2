#pragma once

#include "cstl/RefObject.h"
#include "mem/PoolArray.h"
#include "net/core/detail/LowerLink.h"
#include "thread/CriticalSection.h"

namespace net::core::drivers {

/// Both directions of the guaranteed byte stream that a master and a slave link share. Any thread may use it.
///
/// Stream positions count bytes from the start of the pair's life. Functions that can fail give the reason
/// for the log, and null on success.
class GuaranteedStream final : public cstl::RefObject {
public:
    GuaranteedStream(uint32_t ringSize, mem::PoolPtr const& pool) : _pool(pool), _ring(pool, ringSize) {}

    size_t ringSize() const { return _ring.size(); }

    /// Queues a message behind its length.
    [[nodiscard]] char const* store(PacketChain const& message);

    /// Sends `payload` behind our acknowledgement and everything that the peer has not acknowledged.
    void sendWith(PacketChain const& payload, detail::LowerLink const& link);

    /// Drops what the peer has received, which is everything before `position`.
    [[nodiscard]] char const* acknowledge(uint32_t position);

    /// Takes in a block of the peer's stream, and cuts `block` down to the bytes that we have not seen
    /// before.
    [[nodiscard]] char const* receive(uint32_t position, cstl::Bytes& block);

private:
    void destroy() override { mem::destroy(_pool, this); }
    void _append(cstl::Bytes bytes);

    mem::PoolPtr _pool;
    thread::CriticalSection _lock;
    mem::PoolArray<std::byte> _ring;
    size_t _oldest = 0; ///< where in the ring the held bytes start
    size_t _used = 0;
    uint32_t _sentBase = 0; ///< the stream position of the oldest held byte
    uint32_t _received = 0;
};

} // namespace net::core::drivers
