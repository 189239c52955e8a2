#pragma once

#include "platform/base/Object.h"
#include "platform/host/Deadline.h"

#include <condition_variable>
#include <list>
#include <memory>
#include <mutex>
#include <vector>

namespace platform {

/// The UI thread's work: posted tasks and deadlines. `Session` turns it. Only `post` and `wake` are for other
/// threads.
class EventLoop {
public:
    static EventLoop& instance();
    ~EventLoop();

    /// Runs `task` on a later turn, unless `cancel(owner)` comes first.
    void post(void const* owner, std::function<void()> task);
    void cancel(void const* owner);

    /// Destroys `object` as soon as no callback is running, since one of them may still be using it.
    void dispose(std::unique_ptr<Tizen::Base::Object> object);
    /// Calls into the program, and afterwards destroys what was disposed of meanwhile.
    template <typename Callback>
    void call(Callback&& callback) {
        ++_callDepth;
        callback();
        _finishCall();
    }

    /// Runs the tasks posted and the deadlines set before this turn, as far as they are due.
    void runTurn();
    /// Sleeps until there is work, `wake` is called or it is `latest`.
    void sleepUntil(Clock::time_point latest);
    void wake();

private:
    friend class Deadline;

    struct Task {
        void const* owner;
        unsigned long long number;
        std::function<void()> run;
    };

    void _runTasks();
    void _runDeadlines();
    Deadline* _earliestDeadline(unsigned long long setBeforeTurn) const;
    void _finishCall();

    std::mutex _mutex; ///< Guards the tasks and `_woken`.
    std::condition_variable _wakeUp;
    std::list<Task> _tasks;
    unsigned long long _tasksPosted = 0;
    bool _woken = false;

    std::vector<Deadline*> _deadlines;
    unsigned long long _turn = 0;
    std::vector<std::unique_ptr<Tizen::Base::Object>> _disposed;
    int _callDepth = 0;
};

} // namespace platform
