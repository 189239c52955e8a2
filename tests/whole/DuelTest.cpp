// The sample, played by touches in the real program.

#include "tests/support/game/GameRun.h"
#include "tests/support/python_peer/PythonPeer.h"
#include "tests/whole/Complaints.h"

#include <gmock/gmock.h>

#include <ranges>
#include <sstream>

namespace {

using support::Events;
using support::GameRun;
using support::isNear;
using support::Picture;
using support::Rgb;
using testing::HasSubstr;

constexpr Rgb gold = {0xFF, 0xD8, 0x73};
constexpr Rgb night = {0x0A, 0x09, 0x20};

/// The loading screen is drawn by a thread of its own, in its own time, so we look for it again and again.
constexpr int earlyShotCount = 20;
constexpr int earlyShotPause = 40;

std::string earlyShot(int number) {
    return "early" + std::to_string(number) + ".png";
}

bool hasShownLoadingScreen(GameRun const& game) {
    return std::ranges::any_of(std::views::iota(0, earlyShotCount), [&](int number) {
        Picture const picture = game.shot(earlyShot(number));
        constexpr Picture::Area runes = {250, 90, 140, 140};
        return picture.at(20, 200).distanceTo(night) < 20 && picture.count(gold, runes, 60) > 200;
    });
}

/// Lets time pass in a few steps, each of which gets a frame of its own even on a slow machine.
Events& pause(Events& events, int milliseconds) {
    constexpr int step = 40;
    constexpr int mostSteps = 8;
    int const steps = std::clamp(milliseconds / step, 1, mostSteps);
    for (int done = 0; done < steps; ++done) {
        events.wait(std::max(milliseconds / steps - step, 0)).idle(step);
    }
    return events;
}

/// The sample's own event file, for a screen of half the size.
Events sampleEvents() {
    Events events;
    for (int shot = 0; shot < earlyShotCount; ++shot) {
        events.wait(earlyShotPause).then("shot " + earlyShot(shot));
    }
    int now = earlyShotCount * earlyShotPause;
    std::istringstream lines(support::readSourceFile("samples/sample.events"));
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        int time = 0;
        std::string kind;
        std::string argument;
        if (!(words >> time >> kind >> argument) || time < now) {
            continue;
        }
        pause(events, time - std::exchange(now, time));
        if (int finger, x, y; words >> finger >> x >> y) {
            events.touch(argument, finger, x / 2, y / 2);
        } else {
            events.then(kind + " " + argument);
        }
    }
    // The fanfare rings out.
    return pause(events, 1000);
}

/// How many points of health the rival's bar shows.
double rivalHealth(Picture const& picture) {
    constexpr Picture::Area row = {420, 32, 200, 1};
    return 100.0 * picture.count({245, 77, 92}, row, 25) / row.width;
}

/// One for each twentieth of a second that isn't silent.
std::vector<double> pitchesIn(support::Recording const& audio) {
    constexpr double window = 0.05;
    std::vector<double> pitches;
    for (double time = 0; time + window < audio.duration(); time += window) {
        if (support::Recording const part = audio.part(time, time + window); part.level() > 0.003) {
            pitches.push_back(part.pitch());
        }
    }
    return pitches;
}

auto isNote(double hertz) {
    return [hertz](double pitch) { return pitch > 0 && std::abs(support::cents(pitch, hertz)) < 30; };
}

TEST(Sample, IsPlayedFromItsLoadingScreenToVictory) {
    GameRun game;
    // Every frame then lasts at least a sixtieth of a second.
    game.setVariable("OSP_UNPACED", std::nullopt);
    ASSERT_EQ(game.run(sampleEvents().thenQuit()), 0) << game.output();
    EXPECT_THAT(game.output(), HasSubstr("The best score is 0."));
    EXPECT_THAT(game.output(), testing::ContainsRegex("over: victory, score 1800, health [0-9]+ to 0\\."));
    EXPECT_THAT(whole::complaintsIn(game.output()), testing::IsEmpty());

    EXPECT_TRUE(hasShownLoadingScreen(game));

    Picture const menu = game.shot("menu.png");
    EXPECT_GT(menu.count(gold, {50, 55, 230, 50}), 1000) << "the title";

    Picture const start = game.shot("start.png");
    EXPECT_EQ(start.count(gold, {50, 55, 230, 50}), 0) << "the title";
    EXPECT_NEAR(rivalHealth(start), 100, 2);
    EXPECT_GT(start.count({150, 30, 55}, {295, 150, 50, 70}, 40), 300) << "the robe";
    EXPECT_GT(start.count({255, 255, 255}, {530, 256, 28, 28}, 40), 10) << "the last orb";

    Picture const victory = game.shot("victory.png");
    EXPECT_EQ(rivalHealth(victory), 0);
    EXPECT_GT(victory.count(gold, {220, 70, 200, 50}), 1000) << "the heading";
    EXPECT_EQ(victory.count({255, 255, 255}, {530, 256, 28, 28}, 40), 0) << "the last orb";

    std::vector<double> const pitches = pitchesIn(game.audio());
    auto const fusionBell = std::ranges::find_if(pitches, isNote(880));
    EXPECT_NE(fusionBell, pitches.end());
    EXPECT_GE(std::count_if(fusionBell, pitches.end(), isNote(1046.5)), 4) << "the fanfare's long high C";
    EXPECT_EQ(std::count_if(pitches.begin(), fusionBell, isNote(1046.5)), 0);

    ASSERT_EQ(game.run(Events().idle(1000).thenQuit()), 0);
    EXPECT_THAT(game.output(), HasSubstr("The best score is 1800."));
}

/// A player on a screen of 160x90, who goes from the menu to the duel, and there sweeps up and throws orbs
/// again and again, or never.
Events player(bool throws) {
    constexpr int roundCount = 200;
    Events events;
    events.idle(1000).tap(41, 46);
    for (int round = 0; throws && round < roundCount; ++round) {
        pause(events, 1000).touch("down", 0, 24, 68).idle(40).touch("move", 0, 44, 74);
        events.idle(40).touch("move", 0, 65, 76).idle(120).touch("up", 0, 65, 76);
    }
    return events.wait(600'000);
}

TEST(Sample, TwoPlayersLogInAndAgreeOnHowTheirDuelEnds) {
    constexpr std::chrono::seconds duelLimit(230);
    support::PythonPeer server("tests/support/peers/duel_server.py");
    std::string const address = "-duel.server=127.0.0.1:" + std::to_string(server.readPort());
    // The first in the alphabet judges; here the other has to be told of his victory.
    GameRun anna;
    GameRun bert;
    for (GameRun* game : {&anna, &bert}) {
        game->setVariable("OSP_SCREEN", "160x90");
        game->setVariable("OSP_UNPACED", std::nullopt);
    }
    anna.start(player(false).thenQuit(), {address, "-duel.me=anna", "-duel.rival=bert"});
    bert.start(player(true).thenQuit(), {address, "-duel.me=bert", "-duel.rival=anna"});

    ASSERT_TRUE(anna.waitForOutput("The duel is over", duelLimit)) << anna.output();
    ASSERT_TRUE(bert.waitForOutput("The duel is over")) << bert.output();
    EXPECT_THAT(anna.output(), HasSubstr("defeat, score 0, health 0 to 100."));
    EXPECT_THAT(bert.output(), testing::ContainsRegex("victory, score [0-9]+, health 100 to 0\\."));
}

} // namespace
