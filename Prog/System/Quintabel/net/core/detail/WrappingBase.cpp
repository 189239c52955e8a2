/*
 * Forwards a driver's calls to the driver below and exchanges the links on the way: those that
 * come up go through wrap(), those that go down are replaced by their lower links. Abilities are
 * looked up in the lower driver at each call, and a missing one yields null, zero or `noAddress`.
 */
#include "net/core/detail/WrappingBase.h"

#include "net/core/detail/WrappingLink.h"

namespace net::core::detail {
namespace {

IncomingLinksSource* sourceOf(Driver& driver) {
    ext::LinksEmittingDriver* const emitter = driver.asLinksEmittingDriver();
    return emitter ? emitter->getIncomingLinksSource() : nullptr;
}

uint32_t pollingRequiredBy(Driver& driver) {
    IncomingLinksSource const* const source = sourceOf(driver);
    return source ? source->pollingRequired() : 0;
}

} // namespace

// `lower` must not be null. The bases are initialised before `_lower`, so the pointer is still
// there for pollingRequiredBy() when it is read, and moved away only afterwards.
WrappingBase::WrappingBase(DriverPtr lower, uint32_t capabilities, mem::PoolPtr const& pool)
    : Driver(capabilities, pool),
      GenericIncomingLinksSource(pollingRequiredBy(*lower)),
      _lower(std::move(lower)) {}

void WrappingBase::update() {
    _lower->update();
}

// Gives this layer and not the lower interface, or callers would open links that bypass wrap().
// The other abilities follow the same pattern.
ext::BroadcastDriver* WrappingBase::asBroadcastDriver() {
    return _lower->asBroadcastDriver() ? this : nullptr;
}

ext::StringAddressableDriver* WrappingBase::asStringAddressableDriver() {
    return _lower->asStringAddressableDriver() ? this : nullptr;
}

ext::IPv4Driver* WrappingBase::asIPv4Driver() {
    return _lower->asIPv4Driver() ? this : nullptr;
}

ext::LinksEmittingDriver* WrappingBase::asLinksEmittingDriver() {
    return _lower->asLinksEmittingDriver() ? this : nullptr;
}

LinkPtr WrappingBase::createBroadcastLink() {
    ext::BroadcastDriver* const lower = _lower->asBroadcastDriver();
    return lower ? wrap(lower->createBroadcastLink()) : nullptr;
}

LinkPtr WrappingBase::connect(char const* address) {
    ext::StringAddressableDriver* const lower = _lower->asStringAddressableDriver();
    return lower ? wrap(lower->connect(address)) : nullptr;
}

LinkPtr WrappingBase::connect(uint32_t address, uint16_t port) {
    ext::IPv4Driver* const lower = _lower->asIPv4Driver();
    return lower ? wrap(lower->connect(address, port)) : nullptr;
}

void WrappingBase::cancelConnects() {
    if (ext::StringAddressableDriver* const lower = _lower->asStringAddressableDriver()) {
        lower->cancelConnects();
    }
}

uint32_t WrappingBase::getLocalAddress(LinkPtr const& link) {
    ext::IPv4Driver* const lower = _lower->asIPv4Driver();
    return lower ? lower->getLocalAddress(unwrap(link)) : ext::noAddress;
}

uint16_t WrappingBase::getLocalPort() {
    ext::LinksEmittingDriver* const lower = _lower->asLinksEmittingDriver();
    return lower ? lower->getLocalPort() : 0;
}

void WrappingBase::pollIncomingLinks() {
    if (IncomingLinksSource* const source = sourceOf(*_lower)) {
        source->pollIncomingLinks();
    }
}

// Null for a null link and for one of another driver. The comparison is what makes the cast valid,
// as only this layer's own links are known to be WrappingLinks.
LinkPtr WrappingBase::unwrap(LinkPtr const& upper) {
    return upper && &upper->driver() == this ? static_cast<WrappingLink&>(*upper).lower().get() : nullptr;
}

// Overwrites the caller's list in place. Afterwards the targets name lower links, so anything
// needed from the upper ones, such as by linkOf(), must be read before, and the list can't be
// passed in a second time.
void WrappingBase::sendBelow(SendTargetList* targets, PacketChain const& packet) {
    for (SendTargetList* target = targets; target; target = target->next) {
        target->link = static_cast<WrappingLink*>(target->link)->lower().get().get();
    }
    _lower->send(targets, packet);
}

// Leaves the lower source even if processors are still registered here, so that it offers no more
// links to a layer that has shut down.
void WrappingBase::shutDown() {
    onProcessorsPresent(false);
}

void WrappingBase::onIncomingLink(IncomingLinksSource*, LinkPtr const& link) {
    if (LinkVisit const visit{wrap(link)}) {
        offerIncomingLink(visit);
    }
}

void WrappingBase::onProcessorsPresent(bool arePresent) {
    IncomingLinksSource* const source = sourceOf(*_lower);
    if (source && arePresent) {
        source->addProcessor(this);
    } else if (source) {
        source->removeProcessor(this);
    }
}

} // namespace net::core::detail
