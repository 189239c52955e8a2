/*
 * Copies packets into a queue on the receiving thread and delivers them later, from update() or
 * when the link retires. The queue is a singly linked list of pool blocks under a lock. A delivery
 * takes the whole list in one step and then works without the lock, so packets that arrive
 * meanwhile wait for the next round.
 */
#include "net/core/drivers/LightweightSyncRcv.h"

#include "mem/CreatePool.h"
#include "net/core/LinkVisit.h"
#include "net/core/detail/GenericLightweight.h"
#include "ovs/Log.h"

namespace net::core::drivers {
namespace {

constexpr char const* poolName = "sys-net-drivers-LightweightSyncRcv";

class LightweightSyncRcv final : public detail::GenericLightweight {
public:
    LightweightSyncRcv(LinkPtr const& lower, mem::PoolPtr const& pool)
        : GenericLightweight(lower, kCapNeedsUpdate, pool) {}

    void update() override {
        LinkVisit const visit(ownLink());
        // An update() that comes while another one runs, from a second thread or from a processor
        // inside a delivery, returns at once. Otherwise it could deliver newer packets before the
        // rest of the older ones.
        if (visit && !_isPumping.exchange(true)) {
            GenericLightweight::update();
            _deliverQueued();
            _isPumping = false;
        }
    }

    void send(SendTargetList* targets, PacketChain const& packet) override {
        if (targets) {
            lower().send(packet);
        }
    }

private:
    /// One block of the pool, with the packet's bytes behind it.
    struct QueuedPacket {
        QueuedPacket* next;
        size_t size;

        // With 8-byte pointers the header takes 16 bytes, so a packet of 100 bytes needs a block
        // of 116.
        std::byte* bytes() { return reinterpret_cast<std::byte*>(this + 1); }
    };

    void onIncomingPackets(LinkPtr const&, cstl::Bytes packet) override {
        // Once the lower link has ended, late packets are dropped without a warning or another
        // disconnect.
        if (lower()->isOpen() && !_enqueue(packet)) {
            OVS_LOG_WARNING("net::core::drivers::SyncRcv") << "disconnecting due incoming buffer overflow";
            lower()->disconnect();
        }
    }

    void onRetire() override {
        {
            thread::ScopedLock lock(_lock);
            // Set before the last delivery. A packet queued after that would have nobody to
            // deliver or free it.
            _isClosing = true;
        }
        _deliverQueued();
    }

    /// False when the pool is exhausted.
    bool _enqueue(cstl::Bytes packet) {
        thread::ScopedLock lock(_lock);
        if (_isClosing) {
            // True although the packet is dropped, since false would be taken for an overflow.
            return true;
        }
        void* const block = pool()->allocate(sizeof(QueuedPacket) + packet.size(), alignof(QueuedPacket));
        if (!block) {
            return false;
        }
        auto* const queued = ::new (block) QueuedPacket{nullptr, packet.size()};
        std::ranges::copy(packet, queued->bytes());
        *std::exchange(_end, &queued->next) = queued;
        return true;
    }

    QueuedPacket* _takeAll() {
        thread::ScopedLock lock(_lock);
        // Without this the next packet would be hooked onto a block that _deliverQueued() has
        // freed.
        _end = &_first;
        return std::exchange(_first, nullptr);
    }

    /// No lock is held meanwhile, so a processor that sends can't get caught with the receiving thread.
    void _deliverQueued() {
        QueuedPacket* packet = _takeAll();
        while (packet) {
            ownLink().deliverPackets({packet->bytes(), packet->size});
            // `next` is read before the block is freed, as the arguments are evaluated first.
            pool()->deallocate(std::exchange(packet, packet->next));
        }
    }

    std::atomic<bool> _isPumping = false;
    thread::CriticalSection _lock;
    QueuedPacket* _first = nullptr;
    // Where the next packet is hooked in: `_first` when the queue is empty, else the `next` of the
    // last packet.
    QueuedPacket** _end = &_first;
    bool _isClosing = false;
};

LinkPtr createIn(mem::PoolPtr const& pool, LinkPtr const& lower) {
    return detail::GenericLightweight::createLink<LightweightSyncRcv>(pool, lower);
}

} // namespace

LinkPtr createLightweightSyncRcv(LinkPtr const& lower, uint32_t size) {
    mem::PoolPtr pool;
    mem::createBufferPool(pool, poolName, size, mem::defaultPool(), true);
    return createIn(pool, lower);
}

LinkPtr createLightweightSyncRcv(LinkPtr const& lower, void* memory, uint32_t size) {
    mem::PoolPtr pool;
    mem::createBufferPool(pool, poolName, memory, size, true);
    return createIn(pool, lower);
}

LinkPtr createLightweightSyncRcv(LinkPtr const& lower, mem::PoolPtr const& host) {
    mem::PoolPtr pool;
    mem::privatizePool(pool, poolName, host);
    return createIn(pool, lower);
}

} // namespace net::core::drivers
