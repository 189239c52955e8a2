/*
 * Opens the tunnel's link, holds on to it while the server's answer is awaited, and passes its
 * events to the handler. One lock guards both the handler and the pending link; `close` clears the
 * two together, so a later report finds no handler and does nothing.
 */
#include "game/net/proxy/Driver.h"

namespace net::proxy {

Driver::Driver(core::DriverPtr const& lower, INetEventHandler* handler, mem::PoolPtr const& pool)
    : WrappingBaseWithLinks(lower, 1, lower->capabilities() | core::kCapBoundaries, pool),
      _handler(handler) {}

void Driver::createTunnel(char const* address, char const* myId, char const* otherId) {
    core::LinkPtr const link = myId && otherId ? WrappingBase::connect(address) : nullptr;
    if (!link) {
        _report(&INetEventHandler::onConnectFailed, nullptr);
        return;
    }
    // Stored before the server is asked, since its answer may come at once.
    if (thread::ScopedLock const lock(_lock); link->isOpen()) {
        _pendingLink = link;
    }
    static_cast<Link&>(*link)._open(myId, otherId);
}

void Driver::close() {
    core::LinkPtr pending;
    {
        thread::ScopedLock const lock(_lock);
        _handler = nullptr;
        pending = std::move(_pendingLink);
    }
    if (pending) {
        // Outside the lock, because a link that ends takes its own lock first and the driver's
        // second; the opposite order could deadlock.
        pending->disconnect();
    }
}

void Driver::send(core::SendTargetList* targets, core::PacketChain const& packet) {
    for (core::SendTargetList* target = targets; target; target = target->next) {
        linkOf(*target)._sendData(packet);
    }
}

void Driver::_report(Event event, core::LinkPtr const& link) {
    thread::ScopedLock const lock(_lock);
    if (_handler) {
        (_handler->*event)(link);
    }
}

void Driver::_settle(Event event, core::LinkPtr const& link) {
    // Held across both steps and taken again inside `_report`, so the lock has to be recursive.
    thread::ScopedLock const lock(_lock);
    _report(event, link);
    _pendingLink.reset();
}

cstl::RefPtr<Driver> createDriver(core::DriverPtr const& lower, INetEventHandler* handler) {
    return lower ? core::Driver::create<Driver>(mem::defaultPool(), lower, handler) : nullptr;
}

} // namespace net::proxy
