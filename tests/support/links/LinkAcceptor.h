#pragma once

#include "net/core/Driver.h"
#include "tests/support/links/PacketRecorder.h"

#include <deque>
#include <memory>

namespace support {

/// Accepts every incoming link of a driver and records it from its first packet on.
class LinkAcceptor final : public net::core::IncomingLinksProcessor {
public:
    explicit LinkAcceptor(net::core::DriverPtr driver, PacketRecorder::Reaction reaction = nullptr);
    ~LinkAcceptor() override;

    uint16_t port() const { return _driver->asLinksEmittingDriver()->getLocalPort(); }
    std::string address() const { return "127.0.0.1:" + std::to_string(port()); }
    net::core::IncomingLinksSource& source() const;

    size_t count() const;

    /// Waits for the oldest link that has not been taken yet; null when none comes.
    std::unique_ptr<PacketRecorder> take();

private:
    void onIncomingLink(net::core::IncomingLinksSource*, net::core::LinkPtr const& link) override;

    net::core::DriverPtr _driver;
    PacketRecorder::Reaction _reaction;
    mutable std::mutex _mutex;
    std::deque<std::unique_ptr<PacketRecorder>> _accepted;
};

} // namespace support
