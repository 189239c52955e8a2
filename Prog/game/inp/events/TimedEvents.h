#pragma once

#include "game/inp/Event.h"

// Events that measure how long their source has been on. All times are in seconds.
namespace inp {

/// Signals when the source turns on and, while it stays on, after the first delay and each further period.
class EVENT_AUTOREPEAT final : public EVENT {
public:
    EVENT_AUTOREPEAT(EVENT_GROUP* group, EVENT* source) : EVENT(group), _source(*source) {}

    float firstDelay = 0.5f;
    float period = 0.05f;

private:
    void evaluate(float dt) override;

    EVENT& _source;
    bool _wasOn = false;
    float _timer = 0;
};

/// On for at most the first `limit` seconds of each time that the source is.
class EventTimeLimited final : public EVENT {
public:
    EventTimeLimited(EVENT_GROUP* group, EVENT* source, float limit)
        : EVENT(group), _source(*source), _limit(limit) {}

private:
    void evaluate(float dt) override;

    EVENT& _source;
    float _limit;
    float _elapsed = 0;
};

/// Samples the source `rate` times a second. A primed one takes its first sample when the source turns on.
class EventPerSecondLimited final : public EVENT {
public:
    EventPerSecondLimited(EVENT_GROUP* group, EVENT* source, float rate, bool isPrimed)
        : EVENT(group), _source(*source), _period(1 / rate), _isPrimed(isPrimed) {}

private:
    void evaluate(float dt) override;

    EVENT& _source;
    float _period;
    bool _isPrimed;
    float _accumulated = _period;
};

/// Follows the source once that has been on for `duration`.
class EVENT_LONGER final : public EVENT {
public:
    EVENT_LONGER(EVENT_GROUP* group, EVENT* source, float duration)
        : EVENT(group), _source(*source), _duration(duration) {}

private:
    void evaluate(float dt) override;

    EVENT& _source;
    float _duration;
    float _timer = 0;
};

/// Turns on `delay` after the source has signalled, and stays on for `duration`.
class EVENT_DELAY final : public EVENT {
public:
    /// When a further signal of the source starts it all over.
    enum Mode : int { RestartWhileOn, RestartWhileWaiting, RestartAlways, RestartNever };

    EVENT_DELAY(EVENT_GROUP* group, EVENT* source, float delay, float duration, Mode mode)
        : EVENT(group), _source(*source), _delay(delay), _end(delay + duration), _mode(mode) {}

private:
    void evaluate(float dt) override;
    bool _mayRestart() const;

    EVENT& _source;
    float _delay;
    float _end;
    Mode _mode;
    bool _isRunning = false;
    float _timer = 0;
};

} // namespace inp
