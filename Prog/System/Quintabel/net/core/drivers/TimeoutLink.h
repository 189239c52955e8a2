#pragma once

#include "net/core/detail/WrappingLink.h"

namespace net::core::drivers {

/// A link of the Timeout layer: it knows when it last sent and last received, in milliseconds.
class TimeoutLink final : public detail::WrappingLink {
public:
    // The header byte.
    static constexpr std::byte keepAlive{0xA0};
    static constexpr std::byte payloadFlag{0x01};
    static constexpr std::byte answerFlag{0x02};

    explicit TimeoutLink(Driver& driver) : WrappingLink(driver) {}

    int64_t lastSendMs() const { return _lastSendMs; }
    int64_t lastReceiveMs() const { return _lastReceiveMs; }

    void noteSend(int64_t now);

    /// Also asks the peer for one, if `wantsAnswer`. Does nothing while the peer has yet to read what was
    /// sent before: it would hold up the caller, who has other links to look after.
    void sendKeepAlive(bool wantsAnswer = false) const;

private:
    void onAttach() override;
    void onIncomingPackets(LinkPtr const& link, cstl::Bytes packet) override;

    std::atomic<int64_t> _lastSendMs = 0;
    std::atomic<int64_t> _lastReceiveMs = 0;
};

} // namespace net::core::drivers
