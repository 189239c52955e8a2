#include "net/core/detail/WrappingLink.h"

namespace net::core::detail {

bool WrappingLink::attach(LinkPtr const& lower) {
    _lower.hold(lower);
    onAttach();
    setState(LinkState::Open);
    if (!_lower.listen()) {
        return false;
    }
    // Checked only now, or an end just before we listened would go unnoticed.
    if (!lower->isOpen()) {
        WrappingLink::onLinkDisconnected(lower);
    }
    return true;
}

void WrappingLink::onLinkDisconnected(LinkPtr const& lower) {
    if (tryEnd(lower->state())) {
        notifyDisconnected();
    }
}

void WrappingLink::reset() {
    _lower.detach();
    onReset();
    ContainedGenericLink::reset();
}

} // namespace net::core::detail
