/*
 * Turns a list of player's steps into a run of the sample. The other methods only queue steps, and
 * play works them off in order, at most one a frame, so what a step does happens while the game
 * runs. A step that answers false is asked again in the next frame.
 */
#include "tests/whole/PlayedSample.h"

#include "platform/host/InputQueue.h"

namespace whole {
namespace {

using platform::TouchPhase;

/// The screen is this many times smaller than the art.
constexpr int shrinkage = 8;
constexpr std::chrono::seconds timeLimit(240);

} // namespace

void PlayedSample::changeRules(std::string const& script) {
    folder.writeData("scripts/changed.lua",
                     "loadAndImport('startup.lua')\nRules.shortestLoading = 0\n" + script);
    crt::detail::setCommandLine("velmora -lua.startup=changed.lua");
}

void PlayedSample::await(std::string text) {
    _steps.push_back([this, text] {
        // Searching starts behind the last match, so a second wait for "The menu is open." needs a
        // second printing.
        size_t const place = output.text().find(text, _readLength);
        if (place != std::string::npos) {
            _readLength = place + text.size();
        }
        return place != std::string::npos;
    });
}

void PlayedSample::awaitFrames(int count) {
    // The step counts in its own copy: 2 becomes 1 and answers false, then 0 and answers true.
    _steps.push_back([count]() mutable { return --count <= 0; });
}

void PlayedSample::then(std::function<void()> action) {
    _steps.push_back([action] {
        action();
        return true;
    });
}

void PlayedSample::touch(TouchPhase phase, Place place) {
    // The place (330, 370) on the art becomes (41, 46) on the screen, as the division drops the
    // rest.
    _send(platform::event::Touch{phase, 0, {place.x / shrinkage, place.y / shrinkage}});
}

void PlayedSample::tap(Place place) {
    touch(TouchPhase::Down, place);
    touch(TouchPhase::Up, place);
}

void PlayedSample::pressBackKey() {
    _send(platform::event::Key{Tizen::Ui::KeyCode::Back});
}

int PlayedSample::play() {
    setenv("OSP_SCREEN", "160x90", 1);
    auto const deadline = std::chrono::steady_clock::now() + timeLimit;
    size_t done = 0;
    int const status = run([&](int) {
        if (done < _steps.size() && _steps[done]()) {
            ++done;
        }
        return done < _steps.size() && std::chrono::steady_clock::now() < deadline;
    });
    // Tells a run that met the deadline, or ended early by itself, from a finished one.
    EXPECT_EQ(done, _steps.size()) << "steps were left undone:\n" << output.text();
    return status;
}

/// The game needs a frame to hear of an event and one to act on it.
void PlayedSample::_send(platform::InputEvent event) {
    awaitFrames(2);
    then([event] { platform::InputQueue::instance().push(event); });
}

} // namespace whole
