#pragma once

#include "net/core/Link.h"

#include <functional>
#include <mutex>
#include <string>
#include <vector>

namespace support {

using Packets = std::vector<std::string>;

/// The bytes that pairs of hexadecimal digits stand for; blanks are skipped.
std::string fromHex(std::string_view digits);

/// Holds a link and records what happens on it, on whatever thread.
class PacketRecorder final : public net::core::IncomingPacketsProcessor {
public:
    using Reaction = std::function<void(net::core::LinkPtr const&, std::string const& packet)>;

    /// `reaction` runs after each packet has been recorded.
    explicit PacketRecorder(net::core::LinkPtr link, Reaction reaction = nullptr);
    ~PacketRecorder() override;

    net::core::LinkPtr const& link() const { return _link; }
    void send(std::string_view packet) const { _link->send(cstl::asBytes(packet)); }

    Packets packets() const;

    /// What has arrived since the last take.
    Packets take();

    /// Waits until `count` packets are there, and takes all.
    Packets waitAndTake(size_t count);

    int disconnections() const { return _disconnections; }
    [[nodiscard]] bool waitForDisconnection() const;

private:
    void onIncomingPackets(net::core::LinkPtr const& link, cstl::Bytes bytes) override;
    void onLinkDisconnected(net::core::LinkPtr const&) override { ++_disconnections; }

    net::core::LinkPtr _link;
    Reaction _reaction;
    mutable std::mutex _mutex;
    Packets _packets;
    std::atomic<int> _disconnections = 0;
};

} // namespace support
