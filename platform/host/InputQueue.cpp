/*
 * Merges live input and the event script into one queue that is emptied turn by turn. `push` adds
 * to `_ready`, and `beginTurn` moves the script's next group there once it is due; `take` then
 * hands out events until it answers nothing, which can end a turn with more still queued. Answers
 * to message boxes are set aside for `takeAnswer`. One mutex guards all of this, and a claim by
 * one thread makes the queue look empty to the others.
 */
#include "platform/host/InputQueue.h"

#include "platform/host/EventLoop.h"

#include <algorithm>

namespace platform {
namespace {

/// An event that is later than this has been held up by a busy program.
constexpr std::chrono::milliseconds usualLateness(25);

} // namespace

InputQueue& InputQueue::instance() {
    static InputQueue queue;
    return queue;
}

void InputQueue::clear() {
    // Comes before the lock, because `setScript` takes the same mutex, which is not recursive.
    setScript({});
    std::lock_guard lock(_mutex);
    _ready = std::vector<InputEvent>();
    _answers.clear();
}

void InputQueue::setScript(std::vector<TimedEvent> script) {
    std::lock_guard lock(_mutex);
    _script = std::move(script);
    // Lets the next event be popped cheaply from the back. Events of the same time are reversed
    // too, and so still come out in their old order.
    std::ranges::reverse(_script);
    _scriptStart.reset();
}

void InputQueue::startScript() {
    {
        std::lock_guard lock(_mutex);
        // A second call keeps the first start.
        _scriptStart = _scriptStart.value_or(Clock::now());
    }
    wake();
}

void InputQueue::push(InputEvent event) {
    {
        std::lock_guard lock(_mutex);
        _ready.push_back(std::move(event));
    }
    wake();
}

bool InputQueue::isQuitPending() const {
    std::lock_guard lock(_mutex);
    auto const isQuit = [](InputEvent const& event) { return event.as<event::Quit>() != nullptr; };
    // Searches the whole script, as a busy program may not have let in the events before the quit
    // yet.
    auto const isDueQuit = [&, now = Clock::now()](TimedEvent const& timed) {
        return isQuit(timed.event) && _scriptStart && *_scriptStart + timed.time <= now;
    };
    return std::ranges::any_of(_ready, isQuit) || std::ranges::any_of(_script, isDueQuit);
}

// If an event due at 1000 ms is let in at 1100, the start moves by 100, so that one at 1500 comes
// at 1600 and the pause is still 500. A delay of up to 25 ms moves nothing.
void InputQueue::beginTurn() {
    std::lock_guard lock(_mutex);
    Clock::time_point const now = Clock::now();
    Clock::time_point const due = _nextScriptTime();
    // While no script is running or none of it is left, `due` is the latest possible time.
    // Returning here is what makes the uses of `_scriptStart` and `_script.back()` below valid.
    if (_isClaimedByAnother() || due > now) {
        return;
    }
    // The rest of the script waits as well. Otherwise it would hurry to catch up, and leave the program none
    // of the pauses that its author put in.
    if (now - due > usualLateness) {
        *_scriptStart += now - due;
    }
    // Events of one time enter together; later ones wait for another call, even if they are due as
    // well.
    auto const time = _script.back().time;
    for (; !_script.empty() && _script.back().time == time; _script.pop_back()) {
        _ready.push_back(std::move(_script.back().event));
    }
}

std::optional<InputEvent> InputQueue::take() {
    std::lock_guard lock(_mutex);
    while (!_isClaimedByAnother() && !_ready.empty()) {
        InputEvent event = std::move(_ready.front());
        _ready.erase(_ready.begin());
        // What stands behind the marker stays queued for the next turn.
        if (event.as<event::TurnEnd>()) {
            break;
        }
        if (auto const* answer = event.as<event::DialogAnswer>()) {
            // Ends this turn's input, so that the box is gone before the next event.
            _answers.push_back(answer->isConfirmed);
            break;
        }
        return event;
    }
    return std::nullopt;
}

Clock::time_point InputQueue::nextDue() const {
    std::lock_guard lock(_mutex);
    if (_isClaimedByAnother()) {
        return Clock::time_point::max();
    }
    // The earliest possible time, so that nobody sleeps while events are ready.
    return _ready.empty() ? _nextScriptTime() : Clock::time_point::min();
}

std::optional<bool> InputQueue::takeAnswer(std::optional<bool> otherwise) {
    std::lock_guard lock(_mutex);
    if (_answers.empty()) {
        // Answering nothing means that an answer is still to come, from the queue or from anywhere
        // in the script, so the box has to go on waiting.
        return _expects(InputEvent(event::DialogAnswer{}).index()) ? std::nullopt : otherwise;
    }
    bool const answer = _answers.front();
    _answers.pop_front();
    return answer;
}

void InputQueue::claim() {
    std::lock_guard lock(_mutex);
    _claimant = std::this_thread::get_id();
}

void InputQueue::release() {
    {
        std::lock_guard lock(_mutex);
        _claimant.reset();
    }
    // A thread shut out by the claim was told that nothing is due, and may be asleep.
    wake();
}

void InputQueue::sleepUntil(Clock::time_point latest) {
    std::unique_lock lock(_mutex);
    // `_woken` stays set when `wake` comes before the wait, so that call is not lost.
    _wakeUp.wait_until(lock, std::min(latest, _nextScriptTime()),
                       [this] { return _woken || !_ready.empty(); });
    _woken = false;
}

void InputQueue::wake() {
    {
        std::lock_guard lock(_mutex);
        _woken = true;
    }
    _wakeUp.notify_all();
    // The UI thread may be sleeping in the event loop instead of here, so both places are woken.
    EventLoop::instance().wake();
}

// Like the two helpers below, it relies on the caller to hold `_mutex`.
bool InputQueue::_expects(size_t kind) const {
    auto const isOfKind = [kind](InputEvent const& event) { return event.index() == kind; };
    return std::ranges::any_of(_ready, isOfKind) ||
           std::ranges::any_of(_script, isOfKind, &TimedEvent::event);
}

bool InputQueue::_isClaimedByAnother() const {
    return _claimant && *_claimant != std::this_thread::get_id();
}

Clock::time_point InputQueue::_nextScriptTime() const {
    return _scriptStart && !_script.empty() ? *_scriptStart + _script.back().time : Clock::time_point::max();
}

} // namespace platform
