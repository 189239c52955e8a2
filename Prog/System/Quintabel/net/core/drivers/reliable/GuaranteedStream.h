#pragma once

#include "cstl/RefObject.h"
#include "mem/PoolArray.h"
#include "net/core/detail/LowerLink.h"
#include "thread/CriticalSection.h"

namespace net::core::drivers {

/// Both directions of the guaranteed byte stream that a master and a slave link share. Any thread may send;
/// the one that receives takes no lock, so it never waits for a sender.
///
/// Stream positions count bytes from the start of the pair's life. Functions that can fail give the reason
/// for the log, and null on success.
class GuaranteedStream final : public cstl::RefObject {
public:
    /// `deliveryLock` is that of the driver below, and may be null.
    GuaranteedStream(uint32_t ringSize, thread::CriticalSection* deliveryLock, mem::PoolPtr const& pool)
        : _pool(pool), _lock(deliveryLock ? *deliveryLock : _ownLock), _ring(pool, ringSize) {}

    size_t ringSize() const { return _ring.size(); }

    /// Queues a message behind its length.
    [[nodiscard]] char const* store(PacketChain const& message);

    /// Sends `payload` behind our acknowledgement and the oldest messages that the peer has not acknowledged,
    /// as many as the datagram has room for.
    void sendWith(PacketChain const& payload, detail::LowerLink const& link);

    /// Notes that the peer has received everything before `position`.
    [[nodiscard]] char const* acknowledge(uint32_t position);

    /// Whether a block of the peer's stream joins on to what we have received.
    [[nodiscard]] char const* checkBlock(uint32_t position, size_t size) const;

    /// The end of a checked block that we have not received yet.
    cstl::Bytes unreceivedPart(uint32_t position, cstl::Bytes block) const;
    void markReceived(size_t size) { _received += static_cast<uint32_t>(size); }

private:
    void destroy() override { mem::destroy(_pool, this); }
    void _append(cstl::Bytes bytes);
    void _dropAcknowledged();
    size_t _used() const { return _sentEnd - _sentBase; }

    /// The size of the oldest whole messages that fit into `room`.
    size_t _fittingSize(size_t room) const;

    mem::PoolPtr _pool;
    thread::CriticalSection _ownLock;

    /// Guards the ring, which holds the bytes from `_sentBase` up to `_sentEnd`, starting at `_oldest`.
    thread::CriticalSection& _lock;
    mem::PoolArray<std::byte> _ring;
    size_t _oldest = 0;
    uint32_t _sentBase = 0;
    std::atomic<uint32_t> _sentEnd = 0;

    // Written by the receiving thread.
    std::atomic<uint32_t> _acknowledged = 0;
    std::atomic<uint32_t> _received = 0;
};

} // namespace net::core::drivers
