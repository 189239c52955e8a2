#include "net/core/drivers/TimeoutLink.h"

#include "net/core/drivers/Timeout.h"

namespace net::core::drivers {

void TimeoutLink::noteSend(int64_t now) {
    int64_t last = _lastSendMs;
    while (last < now && !_lastSendMs.compare_exchange_weak(last, now)) {
    }
}

void TimeoutLink::sendKeepAlive(bool wantsAnswer) const {
    if (lower()->canSendAtOnce()) {
        std::byte const packet = wantsAnswer ? keepAlive | answerFlag : keepAlive;
        lower().send({{&packet, 1}});
    }
}

void TimeoutLink::onAttach() {
    int64_t const now = static_cast<Timeout&>(driver())._milliseconds();
    _lastSendMs = now;
    _lastReceiveMs = now;
}

void TimeoutLink::onIncomingPackets(LinkPtr const&, cstl::Bytes packet) {
    if (!isOpen()) {
        return;
    }
    auto const& owner = static_cast<Timeout&>(driver());
    int64_t const now = owner._milliseconds();
    _lastReceiveMs = now;
    if (!owner._isHeaderMode) {
        deliverPackets(packet);
        return;
    }

    std::byte const header = packet.empty() ? keepAlive : packet.front();
    if ((header & answerFlag) == answerFlag) {
        noteSend(now);
        sendKeepAlive();
    }
    if ((header & payloadFlag) == payloadFlag) {
        deliverPackets(packet.subspan(1));
    }
}

} // namespace net::core::drivers
