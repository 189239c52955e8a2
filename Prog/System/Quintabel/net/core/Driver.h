#pragma once

#include "net/core/PacketChain.h"
#include "net/core/ext/Interfaces.h"

namespace thread {
class CriticalSection;
}

namespace net::core {

namespace detail {
class DriverThread;
}

using DriverPtr = cstl::RefPtr<Driver>;

/// What a driver promises about its links.
inline constexpr uint32_t kCapBoundaries = 1;   ///< each send arrives as one packet
inline constexpr uint32_t kCapIntegrity = 2;    ///< what arrives is intact
inline constexpr uint32_t kCapOrdered = 4;      ///< it arrives in order
inline constexpr uint32_t kCapReliable = 8;     ///< nothing is lost
inline constexpr uint32_t kCapNeedsUpdate = 16; ///< there is no thread: the owner must call update()

/// A transport, or a layer on top of another driver. It owns its links, and lives until its last reference
/// and the last use of its links are gone. They may end on any thread, also on the driver's own.
class Driver : public cstl::RefObject {
public:
    /// Makes a T from `args` and `pool`, in that pool. Null when it can't be allocated or fails to start.
    template <class T, class... Args>
    static cstl::RefPtr<T> create(mem::PoolPtr const& pool, Args&&... args) {
        cstl::RefPtr<T> driver(mem::create<T>(pool, std::forward<Args>(args)..., pool));
        return driver && static_cast<Driver&>(*driver).startUp() ? driver : nullptr;
    }

    mem::PoolPtr const& pool() const { return _pool; }
    uint32_t capabilities() const { return _capabilities; }

    /// Receives and delivers on the calling thread, if the driver has no thread of its own.
    virtual void update() = 0;

    /// Sends one packet to each of `targets`, which are links of this driver. Any thread may send.
    virtual void send(SendTargetList* targets, PacketChain const& packet) = 0;

    /// The lock that is held while processors run, if the transport at the bottom delivers inside its send;
    /// otherwise null. A processor may send, so a layer that sends under a lock must use this one: with one
    /// of its own, two threads would take the two in opposite orders. Ask while holding a use of a link.
    virtual thread::CriticalSection* deliveryLock() { return nullptr; }

    /// Null where the driver lacks the ability.
    virtual ext::BroadcastDriver* asBroadcastDriver() { return nullptr; }
    virtual ext::StringAddressableDriver* asStringAddressableDriver() { return nullptr; }
    virtual ext::IPv4Driver* asIPv4Driver() { return nullptr; }
    virtual ext::LinksEmittingDriver* asLinksEmittingDriver() { return nullptr; }
    virtual ext::WrappingDriver* asWrappingDriver() { return nullptr; }

protected:
    Driver(uint32_t capabilities, mem::PoolPtr pool) : _pool(std::move(pool)), _capabilities(capabilities) {}

    /// These run after the constructors and before the destructors: the place to start and stop whatever
    /// calls into the driver from other threads. shutDown() also follows a failed start.
    virtual bool startUp() { return true; }
    virtual void shutDown() {}

private:
    friend class detail::DriverThread;

    void destroy() final;
    void _destroyNow();

    mem::PoolPtr _pool;
    uint32_t _capabilities;
};

/// The pool for drivers whose creator has none of its own.
inline mem::PoolPtr const& getDefaultPool() {
    return mem::defaultPool();
}

/// Stacks the checksum layer and then the length-prefix layer on `driver`, each only if it supplies a wanted
/// capability that is missing. Null when `driver` is, or when a layer can't be made.
DriverPtr wrapForCapabilities(DriverPtr driver, uint32_t wanted, uint32_t linkCount,
                              mem::PoolPtr const& pool);

} // namespace net::core
