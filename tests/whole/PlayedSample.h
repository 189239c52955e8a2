#pragma once

#include "platform/host/InputEvent.h"
#include "tests/support/in_process_game/InProcessGame.h"

#include <vector>

namespace whole {

/// The sample inside the test's process, with a player who waits for what he sees instead of for the clock.
/// A test lines up his steps and then calls `play`. Places are pixels of the art, which is 1280x720.
class PlayedSample : public support::InProcessGame {
protected:
    struct Place {
        int x;
        int y;
    };

    /// Runs after the sample's own scripts, so that it can change their rules.
    void changeRules(std::string const& script);

    /// Waits until `text` is printed, behind that of the last such step.
    void await(std::string text);
    void awaitFrames(int count);
    void then(std::function<void()> action);
    void touch(platform::TouchPhase phase, Place place);
    void tap(Place place);
    void pressBackKey();

    /// Ends the game once the steps are done. Gives the game's status.
    int play();

private:
    /// Called once a frame until it answers true.
    using Step = std::function<bool()>;

    void _send(platform::InputEvent event);

    std::vector<Step> _steps;
    size_t _readLength = 0;
};

} // namespace whole
