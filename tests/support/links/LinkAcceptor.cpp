/*
 * Turns each link that the driver reports into a PacketRecorder and queues it until the test takes
 * it, oldest first. The mutex guards the queue, since links may arrive on another thread than the
 * test's.
 */
#include "tests/support/links/LinkAcceptor.h"

#include "tests/support/WaitUntil.h"

namespace support {

LinkAcceptor::LinkAcceptor(net::core::DriverPtr driver, PacketRecorder::Reaction reaction)
    : _driver(std::move(driver)), _reaction(std::move(reaction)) {
    source().addProcessor(this);
}

LinkAcceptor::~LinkAcceptor() {
    source().removeProcessor(this);
}

net::core::IncomingLinksSource& LinkAcceptor::source() const {
    return *_driver->asLinksEmittingDriver()->getIncomingLinksSource();
}

size_t LinkAcceptor::count() const {
    std::scoped_lock lock(_mutex);
    return _accepted.size();
}

std::unique_ptr<PacketRecorder> LinkAcceptor::take() {
    // The wait runs without the lock, because `count` takes it itself and onIncomingLink needs it
    // to add a link.
    if (!waitUntil([this] { return count() > 0; })) {
        return nullptr;
    }
    std::scoped_lock lock(_mutex);
    std::unique_ptr<PacketRecorder> oldest = std::move(_accepted.front());
    _accepted.pop_front();
    return oldest;
}

void LinkAcceptor::onIncomingLink(net::core::IncomingLinksSource*, net::core::LinkPtr const& link) {
    auto recorder = std::make_unique<PacketRecorder>(link, _reaction);
    std::scoped_lock lock(_mutex);
    _accepted.push_back(std::move(recorder));
}

} // namespace support
