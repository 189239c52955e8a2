// The sample with one of its files missing, or cut in half.

#include "tests/endurance/SlowBuild.h"
#include "tests/support/game/GameRun.h"
#include "tests/whole/Complaints.h"

#include <gmock/gmock.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>

namespace {

namespace files = std::filesystem;

/// How the report of a script's error ends the program.
constexpr int aborted = 128 + SIGABRT;

/// What the build has put into the data folder; not what a game has left there.
std::vector<std::string> sampleFiles() {
    files::path const data = files::path(support::buildDir) / "share/velmora/data";
    std::vector<std::string> names = {"config.gm", "autoexec.gm"};
    for (char const* folder :
         {"assets", "dswf", "fonts", "language/English", "scripts", "sound2", "Textures", "vfx"}) {
        for (auto const& entry : files::recursive_directory_iterator(data / folder)) {
            if (entry.is_regular_file()) {
                names.push_back(entry.path().lexically_relative(data));
            }
        }
    }
    std::ranges::sort(names);
    return names;
}

/// A start costs many seconds in the slow builds, so they damage only a few files unless told.
std::vector<std::string> filesToDamage() {
    if (endurance::isSlowBuild() && !std::getenv("DAMAGE_ALL_FILES")) {
        return {"assets/warden", "dswf/orb1.dswf", "sound2/soundProject.datacompile"};
    }
    return sampleFiles();
}

/// Far enough to have used every file: into the duel, where an orb is thrown and hits.
std::string shortDuel() {
    support::Events events;
    events.idle(960).tap(41, 46).idle(80);
    events.touch("down", 0, 24, 68).idle(120).touch("up", 0, 24, 68);
    return events.idle(560).thenQuit();
}

class SampleRun : public testing::Test {
protected:
    /// The game may go on or report a script's error. Gives its complaints.
    std::vector<std::string> play() {
        game.setVariable("OSP_SCREEN", "160x90");
        game.setVariable("OSP_UNPACED", std::nullopt);
        game.setVariable("OSP_AUDIO_OUT", std::nullopt);
        int const status = game.run(shortDuel());
        bool const hasReported = game.output().find("bugReport> ") != std::string::npos;
        EXPECT_EQ(status, hasReported ? aborted : 0) << game.output();
        EXPECT_THAT(game.output(), testing::Not(testing::HasSubstr("Sanitizer")));
        return whole::complaintsIn(game.output());
    }

    support::GameRun game;
};

class DamagedSample : public SampleRun, public testing::WithParamInterface<std::string> {};

TEST_F(SampleRun, PlaysWithoutComplaintWhileNothingIsDamaged) {
    EXPECT_THAT(play(), testing::IsEmpty());
    EXPECT_THAT(game.output(), testing::HasSubstr("The duel begins."));
}

TEST_P(DamagedSample, SaysThatTheFileIsMissing) {
    game.removeData(GetParam());
    EXPECT_THAT(play(), testing::Not(testing::IsEmpty())) << game.output();
}

TEST_P(DamagedSample, SurvivesHalfOfTheFile) {
    std::string const path = game.dataPath(GetParam());
    files::resize_file(path, files::file_size(path) / 2);
    std::vector<std::string> const complaints = play();
    // Half of a text can be a good text.
    if (!path.ends_with(".lua") && !path.ends_with(".gm")) {
        EXPECT_THAT(complaints, testing::Not(testing::IsEmpty())) << game.output();
    }
}

std::string testName(testing::TestParamInfo<std::string> const& file) {
    std::string name = file.param;
    std::ranges::replace_if(
        name, [](char letter) { return !std::isalnum(letter); }, '_');
    return name;
}

INSTANTIATE_TEST_SUITE_P(EachFile, DamagedSample, testing::ValuesIn(filesToDamage()), testName);

} // namespace
