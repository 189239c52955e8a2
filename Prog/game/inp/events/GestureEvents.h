#pragma once

#include "game/inp/Event.h"

#include <array>

// Events that recognise a sequence of signals. All times are in seconds.
namespace inp {

/// On during the second of two presses. The first may last up to `longLimit`, and so may the pause after it.
/// After one that is shorter than `shortLimit` the second isn't looked for until that much time has passed.
class EVENT_DBLCLICK final : public EVENT {
public:
    EVENT_DBLCLICK(EVENT_GROUP* group, EVENT* source, float shortLimit, float longLimit)
        : EVENT(group), _source(*source), _shortLimit(shortLimit), _longLimit(longLimit) {}

private:
    enum class Phase { FirstPress, SecondPress, Settling };

    void evaluate(float dt) override;
    void _watchFirstPress(bool isOn, float dt);
    void _settle(bool isOn, float dt);
    void _awaitSecondPress(float dt);
    void _enter(Phase phase);

    EVENT& _source;
    float _shortLimit;
    float _longLimit;
    Phase _phase = Phase::FirstPress;
    float _timer = 0;
    bool _isHeld = false;
};

/// Signals once when four directions have been pushed in turn, starting with any, each within its quarter of
/// the time limit. The value is the direction that it started in.
class EVENT_ROTATOR final : public EVENT {
public:
    EVENT_ROTATOR(EVENT_GROUP* group, EVENT* d0, EVENT* d1, EVENT* d2, EVENT* d3, float timeLimit)
        : EVENT(group), _directions{d0, d1, d2, d3}, _timeLimit(timeLimit) {}

private:
    enum class Phase { Idle, Turning, Fired };

    static constexpr int directionCount = 4;

    void evaluate(float dt) override;
    void _lookForStart();
    void _followTurn(float dt);
    float _push(int direction);
    bool _isPushed(int direction);

    std::array<EVENT*, directionCount> _directions;
    float _timeLimit;
    Phase _phase = Phase::Idle;
    int _firstDirection = 0;
    int _pushedCount = 0;
    float _timer = 0;
    math::Vector2 _startValue = math::v2Zero;
};

} // namespace inp
