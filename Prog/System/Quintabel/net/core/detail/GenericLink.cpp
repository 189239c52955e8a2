#include "net/core/detail/GenericLink.h"

#include "net/core/LinkVisit.h"
#include "net/core/detail/SendLock.h"

namespace net::core::detail {

void GenericLink::deliverPackets(cstl::Bytes bytes) {
    if (LinkVisit const visit{*this}) {
        _processors.forEach([&](auto& processor) { processor.onIncomingPackets(visit.link(), bytes); });
    }
}

void GenericLink::notifyDisconnected() {
    if (LinkVisit const visit{*this}; visit && !SendLock::postponeNotice(*this)) {
        _processors.forEach([&](auto& processor) { processor.onLinkDisconnected(visit.link()); });
    }
}

} // namespace net::core::detail
