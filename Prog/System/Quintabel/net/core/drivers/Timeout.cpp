#include "net/core/drivers/Timeout.h"

#include "ovs/Log.h"

namespace net::core::drivers {

Timeout::Timeout(DriverPtr const& lower, uint32_t linkCount, Params const& params, bool isHeaderMode,
                 std::optional<thread::ThreadParams> const& threadParams, Clock clock,
                 mem::PoolPtr const& pool)
    : WrappingBaseWithLinks(lower, linkCount, lower->capabilities(), pool),
      _params(params),
      _isHeaderMode(isHeaderMode),
      _threadParams(threadParams),
      _clock(clock) {}

bool Timeout::startUp() {
    if (!WrappingBaseWithLinks::startUp()) {
        return false;
    }
    if (_threadParams) {
        // Without its thread the driver still checks in update().
        _thread.start<&Timeout::_threadStep>(*this, "net-timeout", *_threadParams);
    }
    return true;
}

void Timeout::shutDown() {
    _thread.stop([this] { _stopSignal.post(); });
    WrappingBaseWithLinks::shutDown();
}

void Timeout::_threadStep() {
    if (!_stopSignal.timedWait(uint64_t{_params.keepAliveIntervalMs} * 1000)) {
        checkLinks();
    }
}

void Timeout::update() {
    DriverPtr const self(this);
    WrappingBaseWithLinks::update();
    checkLinks();
}

void Timeout::checkLinks() {
    if (_isChecking.exchange(true)) {
        return;
    }
    for (TimeoutLink& link : links()) {
        if (LinkVisit const visit{link}; visit && link.isOpen()) {
            _check(link);
        }
    }
    _isChecking = false;
}

void Timeout::_check(TimeoutLink& link) {
    int64_t const now = _milliseconds();
    int64_t const overdue = now - link.lastReceiveMs() - _params.silenceTimeoutMs;
    if (overdue > 0) {
        OVS_LOG_ERROR("net::core::drivers::Timeout")
            << "too long silence on link: " << static_cast<void*>(&link) << " delta time=" << overdue
            << ", disconnecting";
        link.disconnect();
    } else if (now - link.lastSendMs() >= _params.keepAliveIntervalMs) {
        link.noteSend(now);
        bool const isHeard = _isHeard(link, now);
        if (!(_params.skipKeepAliveWhenHeard && isHeard)) {
            // The peer may send none of its own as long as it hears us.
            link.sendKeepAlive(_isHeaderMode && _params.heardWindowMs != 0 && !isHeard);
        }
    }
}

bool Timeout::_isHeard(TimeoutLink const& link, int64_t now) const {
    // A quiet peer must be asked while there is time for its answer.
    uint32_t const window = std::min(_params.heardWindowMs, _params.silenceTimeoutMs / 2);
    return now - link.lastReceiveMs() < window;
}

void Timeout::send(SendTargetList* targets, PacketChain const& packet) {
    int64_t const now = _milliseconds();
    for (SendTargetList* target = targets; target; target = target->next) {
        linkOf(*target).noteSend(now);
    }
    if (!_isHeaderMode) {
        sendBelow(targets, packet);
        return;
    }

    SendTargetList* heard = targets;
    SendTargetList* unheard = nullptr;
    if (_params.heardWindowMs != 0) {
        heard = nullptr;
        while (targets) {
            SendTargetList* const target = std::exchange(targets, targets->next);
            target->next = std::exchange(_isHeard(linkOf(*target), now) ? heard : unheard, target);
        }
    }
    constexpr std::byte data = TimeoutLink::keepAlive | TimeoutLink::payloadFlag;
    constexpr std::byte dataAndQuestion = data | TimeoutLink::answerFlag;
    if (heard) {
        sendBelow(heard, {{&data, 1}, &packet});
    }
    if (unheard) {
        sendBelow(unheard, {{&dataAndQuestion, 1}, &packet});
    }
}

DriverPtr createTimeout(DriverPtr const& lower, uint32_t linkCount, uint32_t silenceTimeoutMs,
                        mem::PoolPtr const& pool, Clock clock) {
    Timeout::Params const params{.silenceTimeoutMs = silenceTimeoutMs};
    return lower ? Driver::create<Timeout>(pool, lower, linkCount, params, false, std::nullopt, clock)
                 : nullptr;
}

DriverPtr createTimeout(DriverPtr const& lower, uint32_t linkCount, Timeout::Params const& params,
                        mem::PoolPtr const& pool, Clock clock) {
    return lower ? Driver::create<Timeout>(pool, lower, linkCount, params, true, std::nullopt, clock)
                 : nullptr;
}

DriverPtr createTimeout(DriverPtr const& lower, uint32_t linkCount, Timeout::Params const& params,
                        thread::Priority priority, thread::StackSize stackSize, mem::PoolPtr const& pool) {
    thread::ThreadParams const threadParams(priority, stackSize);
    return lower ? Driver::create<Timeout>(pool, lower, linkCount, params, true, threadParams, engineClock)
                 : nullptr;
}

} // namespace net::core::drivers
