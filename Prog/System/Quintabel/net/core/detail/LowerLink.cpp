#include "net/core/detail/LowerLink.h"

#include "net/core/Driver.h"
#include "net/core/LinkVisit.h"

namespace net::core::detail {

void LowerLink::detach() {
    if (_link) {
        _link->removeProcessor(this);
        _link.reset();
    }
}

void LowerLink::send(PacketChain const& packet) const {
    SendTargetList target{_link.get()};
    _link->driver().send(&target, packet);
}

void LowerLink::onIncomingPackets(LinkPtr const& link, cstl::Bytes bytes) {
    if (LinkVisit const visit{_upper}) {
        _handler.onIncomingPackets(link, bytes);
    }
}

void LowerLink::onLinkDisconnected(LinkPtr const& link) {
    if (LinkVisit const visit{_upper}) {
        _handler.onLinkDisconnected(link);
    }
}

} // namespace net::core::detail
