/*
 * Carries an application from its first window to the cleanup after it. `open` checks the
 * environment, loads the scripted input and resets the surroundings, `run` brings the application
 * forward and turns the loop, and `close` empties what the runs share. Each turn of `runUntil`
 * repaints, sleeps until something is due, lets the event loop work and passes the waiting input
 * to `deliver`. Other threads end it through an atomic flag and a wake-up of the input queue.
 */
#include "platform/host/Session.h"

#include "platform/app/App.h"
#include "platform/host/DesktopWindow.h"
#include "platform/host/Dialog.h"
#include "platform/host/Environment.h"
#include "platform/host/EventLoop.h"
#include "platform/host/InputQueue.h"
#include "platform/host/Screen.h"
#include "platform/media/Microphone.h"
#include "platform/ui/Scene.h"

namespace platform {
namespace {

template <typename... Handlers>
struct Overloaded : Handlers... {
    using Handlers::operator()...;
};

// No path means an empty script, which counts as success; false comes only from a file that gives
// no script.
bool loadScript() {
    std::string const path = environment::eventsPath();
    auto script = path.empty() ? std::vector<TimedEvent>() : readEventFile(path);
    if (script) {
        InputQueue::instance().setScript(std::move(*script));
    }
    return script.has_value();
}

} // namespace

Session::Session() = default;

// Defined here, where `DesktopWindow` is complete, because the unique_ptr member must be able to
// delete one.
Session::~Session() = default;

Session& Session::instance() {
    // The window's thread uses these two, so they must be made first, to be destroyed last.
    Screen::instance();
    InputQueue::instance();
    static Session session;
    return session;
}

result Session::open() {
    // Taken as failed until the window is open, so that each early return below leaves `hasFailed`
    // true.
    _hasFailed = true;
    _isEnding = false;
    _uiThread = std::this_thread::get_id();
    if (!environment::validate() || !loadScript()) {
        return Tizen::Result::InvalidArgument;
    }
    if (!environment::isHeadless() && !(_window = DesktopWindow::open())) {
        return Tizen::Result::DeviceUnavailable;
    }
    _hasWindow = _window != nullptr;
    _hasFailed = false;

    InputQueue const& input = InputQueue::instance();
    Screen::instance().setWatched(_hasWindow || input.expects<event::Screenshot>());
    // The assignment drops what an earlier run left and yields the singleton itself, so the lines
    // below change the shared object and not a copy.
    Surroundings& surroundings = Surroundings::instance() = {};
    surroundings.hasSensors = _hasWindow || input.expects<event::Tilt>() || input.expects<event::Magnetic>();
    if (_hasWindow) {
        surroundings.turn(0, 0);
    }
    return Tizen::Result::Success;
}

void Session::run() {
    if (_isEnding) {
        return;
    }
    EventLoop::instance().call([this] { _setForeground(true); });
    InputQueue::instance().startScript();
    runUntil([] { return false; }, forever);
}

void Session::close() {
    _hasWindow = false;
    _window.reset();
    EventLoop::instance().cancel(this);
    InputQueue::instance().clear();
    Scene::instance().releaseLayer();
    Screen::instance().clear();
    Microphone::instance().inject(nullptr);
    _isForeground = false;
    _isEnding = false;
}

bool Session::runUntil(std::function<bool()> const& condition, Clock::duration timeout) {
    EventLoop& loop = EventLoop::instance();
    InputQueue& input = InputQueue::instance();
    Clock::time_point const end = Clock::now() + timeout;
    _uiThread = std::this_thread::get_id();

    // The condition is tested first, so it wins over a timeout or an end that comes at the same
    // time, and a timeout of zero still tests it once.
    while (!condition()) {
        if (_isEnding || Clock::now() >= end) {
            return false;
        }
        if (!_isInBackground()) {
            loop.call([] { Scene::instance().repaintIfChanged(); });
        }
        loop.sleepUntil(std::min(end, input.nextDue()));
        loop.runTurn();
        input.beginTurn();
        // Once an event asks for the end, the rest of the input stays in the queue, which `close`
        // clears.
        while (auto const event = _isEnding ? std::nullopt : input.take()) {
            loop.call([&] { deliver(*event); });
        }
    }
    return true;
}

void Session::deliver(InputEvent const& event) {
    if (Dialog* const dialog = Dialog::current(); dialog && dialog->handle(event)) {
        return;
    }
    Scene& scene = Scene::instance();
    Surroundings& surroundings = Surroundings::instance();
    // std::visit needs a handler for every kind of event, hence the empty ones. A dialog's answer
    // that gets this far found no dialog to take it.
    Overloaded const handlers{
        [&](event::Touch const& touch) {
            // In the background a finger can still be lifted, but none comes down.
            if (!_isInBackground() || touch.phase != TouchPhase::Down) {
                scene.touch(touch);
            }
        },
        [&](event::Key const& key) { scene.pressKey(key.code); },
        [&](event::Text const& text) { scene.type(text.utf8); },
        [&](event::Enter) { scene.pressActionKey(); },
        [](event::DialogAnswer) {},
        [&](event::Visibility visibility) { _setForeground(visibility.isForeground); },
        [](event::MicrophoneSound const& heard) { Microphone::instance().inject(heard.sound); },
        [](event::Breath breath) { Microphone::instance().setBlowing(breath.isBlowing); },
        [&](event::Magnetic const& magnetic) { surroundings.magnetic = magnetic.field; },
        [&](event::Tilt const& tilt) { surroundings.tilt = tilt.angles; },
        [&](event::Turn turn) { surroundings.turn(turn.azimuth, turn.pitch); },
        [&](event::Location const& location) { surroundings.position = location.position; },
        [&](event::Screenshot const& screenshot) {
            // The loop repaints once a turn, before the events, so without this the picture would
            // miss what earlier events of the same turn changed.
            scene.repaintIfChanged();
            saveScreenshot(screenshot.path);
        },
        [&](event::Quit) { requestEnd(); },
        [](event::TurnEnd) {},
    };
    std::visit(handlers, static_cast<event::Any const&>(event));
}

void Session::keepScreenOn(bool keepOn) {
    if (_window) {
        _window->keepScreenOn(keepOn);
    }
}

void Session::requestEnd() {
    // Set before the wake-up, so that the loop finds it when it stops sleeping.
    _isEnding = true;
    InputQueue::instance().wake();
}

void Session::saveScreenshot(std::string const& path) {
    Screen::instance().saveScreenshot(path);
    Screen::instance().setWatched(_hasWindow || InputQueue::instance().expects<event::Screenshot>());
}

// Without an application nothing counts as background, so `runUntil` repaints and touches get
// through although `_isForeground` stays false.
bool Session::_isInBackground() const {
    return !_isForeground && Tizen::App::App::GetInstance();
}

void Session::_setForeground(bool isForeground) {
    Tizen::App::App* const app = Tizen::App::App::GetInstance();
    if (!app || isForeground == _isForeground) {
        return;
    }
    // Stored before the callback, so that whatever the application calls from there meets the new
    // state.
    _isForeground = isForeground;
    if (isForeground) {
        app->OnForeground();
    } else {
        app->OnBackground();
    }
}

} // namespace platform
