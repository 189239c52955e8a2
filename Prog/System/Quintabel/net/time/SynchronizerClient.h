#pragma once

#include "net/core/Link.h"
#include "net/time/SyncCore.h"

namespace net::time {

/// Follows the clock of the SynchronizerServer at the other end of a link. Times are microseconds.
/// One thread owns it; the answers arrive on the link's.
class SynchronizerClient final : private core::IncomingPacketsProcessor {
public:
    /// `link` may be null, here and in setLink().
    SynchronizerClient(core::LinkPtr const& link, uint32_t historyCapacity,
                       core::Clock clock = core::engineClock);
    ~SynchronizerClient() override { setLink(nullptr); }

    void setLink(core::LinkPtr link);
    void sendRequest();

    /// Sends a request when the last one is at least `interval` old.
    void update(uint64_t interval);

    /// See SyncCore.
    uint64_t now() { return _core.now(); }
    bool isSynchronised() const { return _core.isSynchronised(); }
    uint32_t precision() const { return _core.precision(); }
    void dump() { _core.dump(); }

    /// That of the latest answer.
    uint64_t lastRoundTrip() const { return _lastRoundTrip; }

private:
    void onIncomingPackets(core::LinkPtr const& link, cstl::Bytes answer) override;
    uint64_t _localTime() const { return static_cast<uint64_t>(_clock()); }

    core::Clock const _clock;
    core::LinkPtr _link;
    SyncCore _core;
    uint64_t _lastRequestTime = 0;
    std::atomic<uint64_t> _lastRoundTrip = 0;
};

} // namespace net::time
