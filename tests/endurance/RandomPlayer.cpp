/*
 * Turns random numbers into lines of touch, button and key events, one step at a time. Which
 * fingers are down is remembered between steps, so a move or a lift follows a touch.
 */
#include "tests/endurance/RandomPlayer.h"

#include <utility>

namespace endurance {
namespace {

constexpr int width = 160;
constexpr int height = 90;

struct Place {
    int x;
    int y;
};

constexpr Place playButton = {41, 46};
constexpr Place againButton = {55, 76};

} // namespace

std::string RandomPlayer::play(int stepCount) {
    for (int count = 0; count < stepCount; ++count) {
        step();
    }
    return _events.lines();
}

void RandomPlayer::step() {
    _events.wait(1);
    // Of 1000 steps about 4 leave the game for a moment, 3 press the back key, 33 press a button
    // and 960 use a finger.
    int const perMille = below(1000);
    if (perMille < 4) {
        _events.then("background").wait(1).then("foreground");
    } else if (perMille < 7) {
        _events.then("key back");
    } else if (perMille < 40) {
        pressButton();
    } else {
        useFinger();
    }
}

/// Buttons follow only a first finger, so the others are lifted.
void RandomPlayer::pressButton() {
    auto const [x, y] = below(2) == 0 ? playButton : againButton;
    for (int finger = 0; finger < std::ssize(_isDown); ++finger) {
        if (std::exchange(_isDown[finger], false)) {
            _events.touch("up", finger, below(width), below(height));
        }
    }
    _events.wait(1).touch("down", 0, x, y).wait(1).touch("move", 0, x, y).wait(1).touch("up", 0, x, y);
}

void RandomPlayer::useFinger() {
    // Two touches in three land at y 67 to 77, the rest anywhere.
    int const finger = below(std::ssize(_isDown));
    int const x = below(width);
    // Mostly where the orbs are.
    int const y = below(3) == 0 ? below(height) : height * 3 / 4 + below(height / 8);
    // A finger that is down moves three times in four, and is lifted otherwise.
    if (_isDown[finger] && below(4) != 0) {
        _events.touch("move", finger, x, y);
        return;
    }
    _events.touch(_isDown[finger] ? "up" : "down", finger, x, y);
    _isDown[finger] = !_isDown[finger];
}

} // namespace endurance
