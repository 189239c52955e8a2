#pragma once

#include "net/core/Clock.h"
#include "net/core/detail/DriverThread.h"
#include "net/core/detail/WrappingBaseWithLinks.h"
#include "net/core/drivers/TimeoutLink.h"
#include "thread/CountedCondition.h"

#include <optional>

namespace net::core::drivers {

/// Sends keep-alives on idle links and disconnects those whose peer stays silent.
///
/// In header mode, which the peer must use too, a byte before each packet tells data from keep-alives and can
/// ask for an answer. Without it a keep-alive reaches the peer's processors as a packet of one byte.
class Timeout final : public detail::WrappingBaseWithLinks<TimeoutLink> {
public:
    struct Params {
        uint32_t silenceTimeoutMs = 0;
        /// Also the period of the driver's own thread.
        uint32_t keepAliveIntervalMs = 0;
        /// A link that was heard less than this ago, and less than half the silence limit, counts as heard.
        /// Data and keep-alives for any other ask for an answer. 0 turns that off.
        uint32_t heardWindowMs = 0;
        bool skipKeepAliveWhenHeard = false;
    };

    Timeout(DriverPtr const& lower, uint32_t linkCount, Params const& params, bool isHeaderMode,
            std::optional<thread::ThreadParams> const& threadParams, Clock clock, mem::PoolPtr const& pool);

    void update() override;
    void send(SendTargetList* targets, PacketChain const& packet) override;

    /// Checks every open link once. Returns at once while another check is running.
    void checkLinks();

private:
    friend class TimeoutLink;

    bool startUp() override;
    void shutDown() override;

    void _threadStep();
    void _check(TimeoutLink& link);
    bool _isHeard(TimeoutLink const& link, int64_t now) const;
    int64_t _milliseconds() const { return _clock() / 1000; }

    Params const _params;
    bool const _isHeaderMode;
    std::optional<thread::ThreadParams> const _threadParams;
    Clock const _clock;
    std::atomic<bool> _isChecking = false;
    thread::CountedCondition _stopSignal;
    detail::DriverThread _thread;
};

// All give null without memory or `lower`.

/// No headers. Every update() checks, and sends a keep-alive.
DriverPtr createTimeout(DriverPtr const& lower, uint32_t linkCount, uint32_t silenceTimeoutMs,
                        mem::PoolPtr const& pool, Clock clock = engineClock);

/// Header mode. Every update() checks.
DriverPtr createTimeout(DriverPtr const& lower, uint32_t linkCount, Timeout::Params const& params,
                        mem::PoolPtr const& pool, Clock clock = engineClock);

/// Header mode. The thread "net-timeout" checks as well.
DriverPtr createTimeout(DriverPtr const& lower, uint32_t linkCount, Timeout::Params const& params,
                        thread::Priority priority, thread::StackSize stackSize, mem::PoolPtr const& pool);

} // namespace net::core::drivers
