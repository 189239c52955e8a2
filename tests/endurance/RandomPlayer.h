#pragma once

#include "tests/support/program/Program.h"

#include <array>
#include <random>

namespace endurance {

/// Writes the event file of somebody who paws at the sample with three fingers, presses its buttons and the
/// back key, and now and then leaves the game for a moment. The same seed gives the same file.
class RandomPlayer {
public:
    /// The value of OSP_SCREEN that the touches are meant for.
    static constexpr char const* screenSize = "160x90";

    explicit RandomPlayer(unsigned seed) : _random(seed) {}

    /// The steps are a millisecond apart, so there is at most one in a frame. The last doesn't end the game.
    std::string play(int stepCount);

private:
    int below(int limit) { return static_cast<int>(_random() % limit); }
    void step();
    void pressButton();
    void useFinger();

    std::mt19937 _random;
    std::array<bool, 3> _isDown = {};
    support::Events _events;
};

} // namespace endurance
