#pragma once

#include "platform/host/Deadline.h"
#include "platform/host/EventFile.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace platform {

/// The input that is yet to be handled: the window's events and the event file's. Any thread.
/// The UI thread takes them, except while another thread has claimed the queue to serve a message box.
class InputQueue {
public:
    static InputQueue& instance();

    void clear();
    /// The script waits for `startScript`.
    void setScript(std::vector<TimedEvent> script);
    void startScript();
    /// Whether an event of this kind is still to come.
    template <typename Kind>
    bool expects() const {
        std::lock_guard lock(_mutex);
        return _expects(InputEvent(Kind{}).index());
    }

    void push(InputEvent event);

    /// Whether somebody has asked for the end and a busy program has not heard it yet.
    bool isQuitPending() const;

    /// Lets in the script's events of the next time, if that has come.
    void beginTurn();
    /// The next event of this turn. Never gives a dialog answer: those are kept for `takeAnswer`.
    std::optional<InputEvent> take();
    /// When the calling thread has something to take.
    Clock::time_point nextDue() const;

    /// The oldest unused answer to a message box. Where none is to come, `otherwise`.
    std::optional<bool> takeAnswer(std::optional<bool> otherwise);

    /// Until `release`, only the calling thread gets events.
    void claim();
    void release();
    /// For the thread with the claim: sleeps until it has something to take, `wake` is called or it is
    /// `latest`.
    void sleepUntil(Clock::time_point latest);
    void wake();

private:
    bool _expects(size_t kind) const;
    bool _isClaimedByAnother() const;
    Clock::time_point _nextScriptTime() const;

    mutable std::mutex _mutex;
    std::condition_variable _wakeUp;
    bool _woken = false;
    /// The next event is the last.
    std::vector<TimedEvent> _script;
    std::optional<Clock::time_point> _scriptStart;
    /// Always short. Unlike a deque, it stops allocating once it has grown.
    std::vector<InputEvent> _ready;
    std::deque<bool> _answers;
    std::optional<std::thread::id> _claimant;
};

} // namespace platform
