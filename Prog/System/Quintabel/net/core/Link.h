#pragma once

#include "cstl/ByteReader.h"
#include "cstl/RefPtr.h"

#include <atomic>

namespace net::core {

class Driver;
class Link;

using LinkPtr = cstl::RefPtr<Link>;

enum class LinkState : int32_t {
    Unused = -1, ///< a loopback end that nobody holds
    Open = 0,
    Disconnected = 1, ///< by this side
    Broken = 2,       ///< by the peer
    Reset = 3,        ///< by the peer or the network, and what the peer had sent last may be missing
    Free = 100,       ///< in its driver's table and not in use
    Claimed = 101,    ///< taken from the table and being set up
};

/// Receives what happens on a link. Remove it from the link before destroying it.
class IncomingPacketsProcessor {
public:
    virtual ~IncomingPacketsProcessor() = default;

    /// One unit of the driver: a read, a datagram or a message. The bytes last only for this call.
    /// Runs on the driver's thread, or inside its update(), for one unit after the other.
    virtual void onIncomingPackets(LinkPtr const& link, cstl::Bytes bytes) = 0;

    /// Called once, on whichever thread ends the link; a last delivery may still be running on another.
    virtual void onLinkDisconnected(LinkPtr const&) {}
};

/// Anything that packets can be sent to.
class SendTarget {
public:
    virtual ~SendTarget() = default;
    virtual void send(cstl::Bytes packet) = 0;
};

/// One connection or peer of a driver. Any thread may call any of this, also from inside a processor.
///
/// The driver owns the object; a LinkPtr holds a use of it. The first use keeps the driver alive, and the end
/// of the last one closes the link and gives it back to the driver.
class Link : public SendTarget {
public:
    Link(Link const&) = delete;
    Link& operator=(Link const&) = delete;

    Driver& driver() const { return _driver; }

    /// Dropped silently unless the link is open.
    void send(cstl::Bytes packet) override;

    virtual LinkState state() const = 0;
    bool isOpen() const { return state() == LinkState::Open; }

    /// Tells the processors, on this thread. Does nothing unless the link is open.
    virtual void disconnect() = 0;

    /// False, with an error in the log, for a ninth processor.
    bool addProcessor(IncomingPacketsProcessor* processor);

    /// Once this has returned no call reaches the processor, and none is running on another thread.
    /// So don't hold a lock here that the processor takes.
    virtual void removeProcessor(IncomingPacketsProcessor* processor) = 0;

    /// Writes the peer's address with a terminator and gives its length; -1 unless all of it fits.
    virtual int describe(char* text, size_t size) const = 0;

    /// Whether a short packet can go out without waiting for the peer to read.
    virtual bool canSendAtOnce() const { return true; }

    /// The two halves of addProcessor, for layers. A new stream link leaves its first bytes unread until
    /// somebody at the top of the stack listens or sends, so that a peer that speaks first loses nothing.
    virtual bool attachProcessor(IncomingPacketsProcessor* processor) = 0;
    virtual void startReceiving() {}

    void addRef();
    void release();

protected:
    explicit Link(Driver& driver) : _driver(driver) {}

    /// Called once when the last use is about to end, while it still counts: the place for last notices.
    virtual void retire() {}

    /// Called once after the last use, to make the link ready for its next owner. It must notify nobody.
    virtual void reset() = 0;

    /// Takes the first use of an unused link. Null when the driver has lost its last reference.
    LinkPtr tryFirstUse();

private:
    friend class LinkVisit;

    // The uses, how many of them are visits, and whether retire() has run; in one word, to change together.
    static constexpr uint32_t oneUse = 1;
    static constexpr uint32_t oneVisit = 1u << 20;
    static constexpr uint32_t retiredFlag = 1u << 31;

    static uint32_t _usesIn(uint32_t word) { return word % oneVisit; }
    static uint32_t _visitsIn(uint32_t word) { return (word & ~retiredFlag) / oneVisit; }

    bool _tryAddVisit();
    void _subtract(uint32_t amount);

    Driver& _driver;
    std::atomic<uint32_t> _counts = 0;
};

} // namespace net::core
