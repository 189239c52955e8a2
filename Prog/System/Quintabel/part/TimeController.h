#pragma once

#include <cstdint>
#include <string_view>

namespace part {

/// The timeline of an emitter: a time that runs through a range, once or in cycles. A plain value.
class TimeController {
public:
    enum class State : uint32_t { Running = 0, Stopped = 2 };
    enum class Direction : uint32_t { Forward, Backward, None };

    /// Emitter data store these values. Any other one runs forward for ever.
    enum PlayType : uint32_t {
        Playing,
        ReversePlaying,
        CyclePlaying,
        CycleReversePlaying,
        CycleWithReversePlaying
    };

    static constexpr char const* playTypeNames[] = {"Playing", "ReversePlaying", "CyclePlaying",
                                                    "CycleReversePlaying", "CycleWithReversePlaying"};

    /// Ignores ASCII case. An unknown name gives `Playing`, with a warning unless it is empty.
    static PlayType playTypeFromName(std::string_view name);

    void setPlayType(uint32_t type);
    void setRange(float from, float to);
    void setState(State state) { _state = state; }

    /// Runs from the end at which the play type starts.
    void restart();

    /// A cycle whose range is empty or reversed stays at its `from`, and keeps running.
    void update(float step);

    /// How much of such a step lies before the end of the timeline, from 0 to 1. A cycle has no end, and an
    /// empty or reversed range lasts for one whole step.
    float shareBeforeEnd(float step) const;

    bool isRunning() const { return _state == State::Running; }
    float getTime() const { return _time; }
    Direction getDirection() const { return _direction; }

private:
    void _keepInCycle();
    void _bounce(float overshoot);

    State _state = State::Stopped;
    uint32_t _playType = Playing;
    Direction _direction = Direction::None;
    float _time = 0;
    float _from = 0;
    float _to = 0;
};

} // namespace part
