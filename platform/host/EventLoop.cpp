/*
 * Runs posted tasks and due deadlines in turns, and sleeps in between. The mutex covers the tasks
 * and the wake-up flag; the deadlines, the turn count and the disposed objects are used without it
 * and so belong to the UI thread. Tasks and deadlines both run through `call`, whose nesting count
 * keeps disposed objects alive until the outermost callback has returned.
 */
#include "platform/host/EventLoop.h"

namespace platform {

EventLoop& EventLoop::instance() {
    static EventLoop loop;
    return loop;
}

EventLoop::~EventLoop() {
    // Static objects may outlive the loop, and must not call it when they go.
    for (Deadline* deadline : _deadlines) {
        deadline->_isSet = false;
    }
}

void EventLoop::post(void const* owner, std::function<void()> task) {
    std::lock_guard lock(_mutex);
    _tasks.push_back({owner, _tasksPosted++, std::move(task)});
    _wakeUp.notify_one();
}

void EventLoop::cancel(void const* owner) {
    std::lock_guard lock(_mutex);
    _tasks.remove_if([owner](Task const& task) { return task.owner == owner; });
}

void EventLoop::dispose(std::unique_ptr<Tizen::Base::Object> object) {
    // Outside a callback the object is not kept, and is destroyed along with the parameter.
    if (_callDepth > 0) {
        _disposed.push_back(std::move(object));
    }
}

void EventLoop::runTurn() {
    ++_turn;
    _runTasks();
    _runDeadlines();
}

void EventLoop::sleepUntil(Clock::time_point latest) {
    // One turn ahead, so that deadlines set during the turn just run count as well.
    if (Deadline const* next = _earliestDeadline(_turn + 1)) {
        latest = std::min(latest, next->_due);
    }
    std::unique_lock lock(_mutex);
    if (latest > Clock::now()) {
        _wakeUp.wait_until(lock, latest, [this] { return _woken || !_tasks.empty(); });
    }
    _woken = false;
}

void EventLoop::wake() {
    std::lock_guard lock(_mutex);
    _woken = true;
    _wakeUp.notify_one();
}

void EventLoop::_runTasks() {
    std::unique_lock lock(_mutex);
    // With tasks 0 to 2 waiting this is 3. A task posted by one of them gets number 3 and stays
    // for the next turn, so tasks that keep posting cannot hold up the loop.
    auto const firstLaterTask = _tasksPosted;
    while (!_tasks.empty() && _tasks.front().number < firstLaterTask) {
        std::function<void()> const task = std::move(_tasks.front().run);
        _tasks.pop_front();
        // The task may itself post or cancel, which takes the mutex.
        lock.unlock();
        call(task);
        lock.lock();
    }
}

void EventLoop::_runDeadlines() {
    auto const turn = _turn;
    Clock::time_point const now = Clock::now();
    while (Deadline* deadline = _earliestDeadline(turn)) {
        if (deadline->_due > now) {
            break;
        }
        deadline->cancel();
        // Lends out the address of the local pointer, so that it can be set to null while the
        // action runs. The deadline must not be touched after that, hence the check below.
        deadline->_runningAs = &deadline;
        call(deadline->_action);
        if (deadline) {
            deadline->_runningAs = nullptr;
        }
    }
}

Deadline* EventLoop::_earliestDeadline(unsigned long long setBeforeTurn) const {
    Deadline* earliest = nullptr;
    for (Deadline* deadline : _deadlines) {
        bool const mayRun = deadline->_turn < setBeforeTurn && !deadline->_runningAs;
        if (mayRun && (!earliest || deadline->_due < earliest->_due)) {
            earliest = deadline;
        }
    }
    return earliest;
}

void EventLoop::_finishCall() {
    if (--_callDepth > 0) {
        return;
    }
    while (!_disposed.empty()) {
        // Taken off the list before it is destroyed, since its destructor may come back here
        // through `call`.
        auto const object = std::move(_disposed.back());
        _disposed.pop_back();
    }
}

} // namespace platform
