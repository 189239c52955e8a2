#pragma once

#include <chrono>
#include <functional>

namespace platform {

using Clock = std::chrono::steady_clock;

/// An action that the event loop runs once when its time has come: what every timed service is built on.
/// UI thread only. The action may set its deadline again, or destroy it as its last step.
class Deadline {
public:
    explicit Deadline(std::function<void()> action) : _action(std::move(action)) {}
    Deadline(Deadline const&) = delete;
    Deadline& operator=(Deadline const&) = delete;
    ~Deadline();

    void setAt(Clock::time_point due);
    void setAfter(Clock::duration delay) { setAt(Clock::now() + delay); }
    void cancel();
    bool isSet() const { return _isSet; }

private:
    friend class EventLoop;

    std::function<void()> _action;
    Clock::time_point _due;
    /// The turn during which it was set; it cannot run before the next one.
    unsigned long long _turn = 0;
    bool _isSet = false;
    /// While the action runs: the event loop's pointer to this object, which the destructor clears.
    Deadline** _runningAs = nullptr;
};

} // namespace platform
