/*
 * Runs the built program with prepared data, timed events and options, and judges it by its exit
 * status, its output and the files it leaves. A GameRun is set up first and then run; its output
 * is read after that, often through linesAfter. The last two tests hand Lua test scripts to the
 * same class and look at the verdict.
 */
#include "tests/support/game/GameRun.h"

#include <gmock/gmock.h>

#include <cinttypes>
#include <sstream>

using support::GameRun;
using testing::HasSubstr;
using testing::Not;

namespace {

constexpr char const* visitTheBackgroundAndQuit = "10 background\n20 foreground\n30 quit";

/// What follows `prefix` in each line that has it.
std::vector<std::string> linesAfter(std::string const& output, std::string_view prefix) {
    std::vector<std::string> rests;
    std::istringstream lines(output);
    for (std::string line; std::getline(lines, line);) {
        // The prefix may stand anywhere in the line. Only its first place counts, so a line gives
        // one entry at most.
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
    ASSERT_EQ(game.run(visitTheBackgroundAndQuit, {"-dev"}), 0) << game.output();

    std::vector<std::string> const started = linesAfter(game.output(), "crt.ext> starting ");
    std::vector<std::string> stopped = linesAfter(game.output(), "crt.ext> stopping ");
    // Has to hold before front() below, which isn't defined for an empty vector.
    ASSERT_THAT(started, testing::Contains("Lua host"));
    EXPECT_EQ(started.front(), "callback executor");
    // The kernel's own steps, which started before the log was told to show them, stop last.
    stopped.resize(started.size());
    EXPECT_THAT(stopped, testing::ElementsAreArray(started.rbegin(), started.rend()));

    EXPECT_THAT(game.output(), testing::ContainsRegex("ovs application startup.*has started.*Leaving after"));
    // The network always says that it can't list this platform's addresses, and there is no best score yet.
    EXPECT_THAT(linesAfter(game.output(), "##: "),
                testing::Each(testing::ContainsRegex("GetIPAddresses|best_score")));
    for (char const* complaint : {"Error:", "resources leak"}) {
        EXPECT_THAT(game.output(), Not(HasSubstr(complaint)));
    }
}

TEST(Program, TheLeakReportNamesNoBlockOfOurOwnCode) {
    GameRun game;
    // Prints the address range of each mapping of the program file that holds executable code,
    // then loads the usual start-up script, so that the sample still runs.
    game.writeData("scripts/maps.lua", R"(
        for mapping in io.lines("/proc/self/maps") do
            if mapping:find("r.xp .*/bin/velmora$") then print("our code: " .. mapping) end
        end
        loadAndImport("startup.lua"))");
    ASSERT_EQ(game.run(visitTheBackgroundAndQuit, {"-lua.startup=maps.lua", "-memdebug"}), 0)
        << game.output();
    // Without a report in the output the loops below would find nothing to object to.
    ASSERT_THAT(game.output(),
                testing::ContainsRegex("(LEAKS FOUND IN POOL|leaks found in pool) 'sys-ovsdefault"));

    std::vector<std::string> const mappings = linesAfter(game.output(), "our code: ");
    ASSERT_FALSE(mappings.empty());
    for (std::string const& mapping : mappings) {
        uint64_t start = 0;
        uint64_t end = 0;
        // A mapping begins with its range in hexadecimal digits: "1000-3000 r-xp" gives 0x1000 and
        // 0x3000. The end itself lies outside, hence the strict comparison below.
        ASSERT_EQ(std::sscanf(mapping.c_str(), "%" SCNx64 "-%" SCNx64, &start, &end), 2);
        for (std::string const& block : linesAfter(game.output(), " 0x")) {
            uint64_t const caller = std::strtoull(block.c_str(), nullptr, 16);
            EXPECT_FALSE(caller >= start && caller < end) << block << "\nlies in " << mapping;
        }
    }
}

TEST(Program, OptionsChooseTheScriptAndTheCacheShadowsAllButScripts) {
    GameRun game;
    game.writeData("scripts/other.lua", R"(
        local canLoad = asset.AssetManager.instance():load("assets/warden")
        print(testMenuName .. (canLoad and ", the shipped asset" or ", a downloaded asset")))");
    game.writeData("cache/0-19/scripts/other.lua", "print('a downloaded script')");
    // This is no asset, so a failed load shows that the cached file was taken in place of the
    // shipped one.
    game.writeData("cache/0-19/assets/warden", "not an asset");
    // The start-up option given last wins, so other.lua runs, and a value may contain a space.
    EXPECT_EQ(
        game.run("0 quit", {"-lua.startup=first.lua", "-lua.startup=other.lua", "-lua.testmenu=two words"}),
        0);
    EXPECT_THAT(linesAfter(game.output(), "lua> "), testing::ElementsAre("two words, a downloaded asset"));
    EXPECT_THAT(game.root().read("data/velmora.log"), HasSubstr("two words, a downloaded asset\r\n"));
}

TEST(Program, SaysWhatIsMissingFromAnEmptyDataFolderAndRuns) {
    GameRun game;
    game.removeData("");
    EXPECT_EQ(game.run(visitTheBackgroundAndQuit), 0);
    EXPECT_THAT(game.output(),
                HasSubstr("name: dummy module\n    module uid: dummy uid\n    cpu count: 1\n"));
    EXPECT_THAT(game.output(), HasSubstr("cannot read command script /config.gm"));
    EXPECT_THAT(game.output(), HasSubstr("gprj::App->init() failed"));
    EXPECT_THAT(game.output(), HasSubstr("/scripts/startup.lua"));
}

TEST(Program, AScriptCanEndItWithAStatus) {
    for (char const* script : {"ovs.App:Exit(7)", "os.exit(7)"}) {
        GameRun game;
        game.writeData("scripts/startup.lua", std::string("startThread(function() ") + script + " end)");
        // The quit event is far off and would end the run with 0, so a status of 7 comes from the
        // script.
        EXPECT_EQ(game.run("60000 quit"), 7) << game.output();
    }
}

TEST(ScriptTests, FailWhenAnythingGoesWrong) {
    // One way to fail in each row: a wrong comparison, an error in another thread, an end before
    // the case is through, no cases, and a text that isn't Lua.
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
    char const* const script =
        R"(test.case("parameters", function() test.equal(test.parameters, { port = 8080, name = 'a "b"' }) end))";
    // The case itself waits for nothing, but the shot is due only at 200. The picture exists only
    // if the run goes on until then.
    ASSERT_TRUE(game.runScriptText(script, "200 shot late.png"));
    EXPECT_NE(game.root().read("late.png"), "");
}
