#include "net/core/detail/GenericIncomingLinksSource.h"

namespace net::core::detail {

bool GenericIncomingLinksSource::addProcessor(IncomingLinksProcessor* processor) {
    bool const isAdded = _processors.add(processor);
    _reportPresence();
    return isAdded;
}

void GenericIncomingLinksSource::removeProcessor(IncomingLinksProcessor* processor) {
    _processors.remove(processor);
    if (_processors.empty()) {
        thread::ScopedLock const waitForOffer(_offerLock);
    }
    _reportPresence();
}

bool GenericIncomingLinksSource::offerIncomingLink(LinkVisit const& visit) {
    _processors.forEach([&](auto& processor) { processor.onIncomingLink(this, visit.link()); });
    return visit.hasOwner();
}

void GenericIncomingLinksSource::_reportPresence() {
    // A report may wait for an offer whose processor is changing this list, so it can't be made under a lock.
    // Instead, whoever is reporting already takes over the changes that arrive meanwhile.
    if (_unreportedChanges++ > 0) {
        return;
    }
    do {
        bool const isPresent = !_processors.empty();
        if (std::exchange(_wasPresent, isPresent) != isPresent) {
            onProcessorsPresent(isPresent);
        }
    } while (--_unreportedChanges > 0);
}

} // namespace net::core::detail
