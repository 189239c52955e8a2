#pragma once

#include "tests/support/program/Program.h"

#include <cmath>

/// What a player does, in the coordinates of the app's layouts.
struct Player : support::Events {
    static constexpr int holeX[] = {230, 490, 230, 490};
    static constexpr int holeY[] = {402, 402, 662, 662};

    /// Starts with the splash skipped.
    Player() { idle(80).then("key back").idle(80); }

    /// Bit 0 is the top left hole. Covers exactly these.
    Player& cover(unsigned holes) {
        for (int i = 0; i < 4; ++i) {
            if ((holes ^ _covered) >> i & 1) {
                touch(holes >> i & 1 ? "down" : "up", i + 1, holeX[i], holeY[i]);
            }
        }
        _covered = holes;
        return *this;
    }

    Player& blow(std::string const& breath = "strong.wav") { return _do(then("mic " + breath).idle(320)); }
    Player& stopBlowing() { return _do(then("mic silence.wav").idle(320)); }
    Player& openHelp() { return _chooseFromMenu(416); }
    Player& openSettings() { return _chooseFromMenu(528); }
    Player& press(int x, int y) { return _do(tap(x, y).idle(80)); }
    Player& back() { return _do(then("key back").idle(80)); }
    Player& shot(std::string const& name) { return _do(idle(80).then("shot " + name)); }

private:
    Player& _do(Events&) { return *this; }
    Player& _chooseFromMenu(int x) { return _do(tap(640, 80).tap(x, 80).idle(280)); }

    unsigned _covered = 0;
};

struct Sorvinta : testing::Test {
    static constexpr support::Rgb defaultBack{226, 100, 111};
    static constexpr support::Rgb defaultHole{255, 194, 48};

    Sorvinta() {
        // The weak breath peaks at 152 of 255, and the least that counts is 153.
        for (auto const& [name, peak] : {std::pair{"strong.wav", 25}, {"weak.wav", 24}, {"silence.wav", 0}}) {
            support::Recording::sine(50, peak / 128.0, 120, 1000).save(app.root().path(name));
        }
    }

    void play(support::Events const& events) { ASSERT_EQ(app.run(events.thenQuit()), 0) << app.output(); }
    std::string settings() const { return app.root().read("data/info.ini"); }

    /// `semitones` counts from A4.
    static void expectNote(support::Recording const& sound, int semitones) {
        EXPECT_NEAR(support::cents(sound.pitch(), 440), 100 * semitones, 10);
    }

    support::Program app{"sorvinta"};
};
