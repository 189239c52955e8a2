#include "tests/support/game/GameRun.h"

#include <gmock/gmock.h>

#include <fstream>
#include <sstream>

using support::GameRun;
using testing::HasSubstr;
using testing::Not;

namespace {

/// What follows `prefix` in each line that has it.
std::vector<std::string> linesAfter(std::string const& output, std::string_view prefix) {
    std::vector<std::string> rests;
    std::istringstream lines(output);
    for (std::string line; std::getline(lines, line);) {
        if (size_t const start = line.find(prefix); start != line.npos) {
            rests.push_back(line.substr(start + prefix.size()));
        }
    }
    return rests;
}

} // namespace

TEST(Program, PlaysTheSampleAndStopsItsStepsInReverse) {
    GameRun game;
    game.writeData("debug.gm", "Log Include crt.ext Info");
    game.addArgument("-dev");
    game.setEvents("10 background\n20 foreground\n30 quit");
    ASSERT_EQ(game.run(), 0) << game.output();

    std::vector<std::string> const started = linesAfter(game.output(), "crt.ext> starting ");
    std::vector<std::string> stopped = linesAfter(game.output(), "crt.ext> stopping ");
    ASSERT_THAT(started, testing::Contains("Lua host"));
    EXPECT_EQ(started.front(), "callback executor");
    // The kernel's own steps, which started before the log was told to show them, stop last.
    stopped.resize(started.size());
    EXPECT_THAT(stopped, testing::ElementsAreArray(started.rbegin(), started.rend()));

    EXPECT_THAT(game.output(), testing::ContainsRegex("ovs application startup.*has started.*Leaving after"));
    for (char const* complaint : {"###", "Warning ##", "Error:", "resources leak"}) {
        EXPECT_THAT(game.output(), Not(HasSubstr(complaint)));
    }
}

TEST(Program, OptionsChooseTheScriptAndTheCacheShadowsTheData) {
    GameRun game;
    game.writeData("scripts/other.lua", "print('from the data folder')");
    game.writeData("cache/0-19/scripts/other.lua", "print('from the cache, menu ' .. testMenuName)");
    for (char const* argument :
         {"-lua.startup=first.lua", "-lua.startup=other.lua", "-lua.testmenu=two words"}) {
        game.addArgument(argument);
    }
    game.setEvents("0 quit");
    EXPECT_EQ(game.run(), 0);
    EXPECT_THAT(linesAfter(game.output(), "lua> "), testing::ElementsAre("from the cache, menu two words"));

    std::ostringstream logFile;
    logFile << std::ifstream(game.dataPath("velmora.log")).rdbuf();
    EXPECT_THAT(logFile.str(), HasSubstr("from the cache, menu two words\r\n"));
}

TEST(Program, SaysWhatIsMissingFromAnEmptyDataFolderAndRuns) {
    GameRun game;
    game.removeData("");
    game.setEvents("10 background\n20 foreground\n30 quit");
    EXPECT_EQ(game.run(), 0);
    EXPECT_THAT(game.output(), HasSubstr("cannot read command script /config.gm"));
    EXPECT_THAT(game.output(), HasSubstr("gprj::App->init() failed"));
    EXPECT_THAT(game.output(), HasSubstr("/scripts/startup.lua"));
}

TEST(Program, AScriptCanEndItWithAStatus) {
    for (char const* script : {"ovs.App:Exit(7)", "os.exit(7)"}) {
        GameRun game;
        game.writeData("scripts/startup.lua", std::string("startThread(function() ") + script + " end)");
        game.setEvents("60000 quit");
        EXPECT_EQ(game.run(), 7) << game.output();
    }
}

TEST(ScriptTests, FailWhenAnythingGoesWrong) {
    std::pair<char const*, char const*> const cases[] = {
        {"test.case('a', function() test.waitFrames(2) test.equal({1}, {2}) end)", "expected { 1 = 2 }"},
        {"test.case('a', function() startThread(error, 'elsewhere') test.waitFrames(2) end)", "A Lua error"},
        {"test.case('a', function() terminate.terminate() test.waitFrames(5) end)", "Not all cases"},
        {"-- no cases", "THERE ARE NONE"},
        {"not Lua", "does not compile"},
    };
    for (auto const& [script, message] : cases) {
        testing::AssertionResult const result = GameRun().runScriptText(script);
        EXPECT_FALSE(result) << script;
        EXPECT_THAT(result.message(), HasSubstr(message));
    }
}

TEST(ScriptTests, ReceiveParametersAndWaitForTheirScreenshots) {
    GameRun game;
    game.setParameter("port", 8080);
    game.setParameter("name", "a \"b\"");
    game.setEvents("200 shot late.png");
    ASSERT_TRUE(game.runScriptText(R"(
        test.case("parameters", function() test.equal(test.parameters, { port = 8080, name = 'a "b"' }) end))"));
    EXPECT_TRUE(std::ifstream(game.path("late.png")));
}
