#include "net/core/detail/ContainedGenericLink.h"

namespace net::core::detail {

void ContainedGenericLink::disconnect() {
    if (tryEnd(LinkState::Disconnected)) {
        notifyDisconnected();
    }
}

LinkPtr ContainedGenericLink::tryClaim() {
    LinkState expected = LinkState::Free;
    if (!_state.compare_exchange_strong(expected, LinkState::Claimed)) {
        return nullptr;
    }
    LinkPtr link = tryFirstUse();
    if (!link) {
        _state = LinkState::Free;
    }
    return link;
}

bool ContainedGenericLink::tryEnd(LinkState endState) {
    LinkState expected = LinkState::Open;
    return _state.compare_exchange_strong(expected, endState);
}

void ContainedGenericLink::reset() {
    clearProcessors();
    _state = LinkState::Free;
}

} // namespace net::core::detail
