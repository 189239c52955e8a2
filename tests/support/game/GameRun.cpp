/*
 * Prepares a data folder, runs the game over it and judges the run by its exit status and printed
 * output. Parameters gather as Lua statements in `_parameters` and reach the game only when
 * runScriptText writes them to Settings.lua, so they have to be set before the run. The script
 * under test becomes Cases.lua, next to the Test.lua that starts it.
 */
#include "tests/support/game/GameRun.h"

#include "tests/support/BuildPaths.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace support {
namespace {

namespace files = std::filesystem;

// What Test.lua prints.
constexpr char const* passedMark = "ALL CASES PASSED";
constexpr char const* errorsAllowedMark = "LUA ERRORS ARE EXPECTED";

/// Signs that the game hasn't ended in good order.
constexpr char const* exitComplaints[] = {"not all components are terminated", "resources leak in program"};

files::path inSourceTree(std::string const& path) {
    // An absolute path replaces `sourceDir` altogether, so callers may pass either kind.
    return files::path(sourceDir) / path;
}

std::string luaString(std::string const& text) {
    // In a long bracket Lua takes quotes, backslashes and line breaks literally, so nothing is
    // escaped. The text must not contain the closing bracket itself.
    return "[==[" + text + "]==]";
}

/// Lua statements that announce the events' screenshots.
std::string expectedShots(std::string const& events) {
    std::string statements;
    std::istringstream lines(events);
    for (std::string line; std::getline(lines, line);) {
        int time = 0;
        std::string event;
        std::string file;
        // "20 shot pressed.png" gives test.expectShot([==[pressed.png]==]), while "10 touch down 0
        // 100 50" parses too but is no shot. Lines without a leading number or with fewer than
        // three words are passed over.
        if (std::istringstream words(line); words >> time >> event >> file && event == "shot") {
            statements += "test.expectShot(" + luaString(file) + ")\n";
        }
    }
    return statements;
}

testing::AssertionResult judge(int status, std::string const& output) {
    auto const printed = [&](char const* text) { return output.find(text) != output.npos; };
    auto const failure = [&](char const* why) {
        return testing::AssertionFailure() << output << '\n' << why;
    };
    // The status is judged first, since a game that broke off may also lack the mark that is
    // looked for next.
    if (status != 0) {
        return failure("The game ended with the status ") << status;
    }
    if (!printed(passedMark)) {
        return failure("Not all cases have passed.");
    }
    // A script that provokes Lua errors on purpose passes if the output also holds
    // `errorsAllowedMark`.
    if (printed("Fatal ####: lua") && !printed(errorsAllowedMark)) {
        return failure("A Lua error was logged.");
    }
    if (std::ranges::any_of(exitComplaints, printed)) {
        return failure("Something was left running at the end.");
    }
    return testing::AssertionSuccess();
}

} // namespace

std::string readSourceFile(std::string const& path) {
    std::ifstream file(inSourceTree(path));
    // The test goes on after this failure, and the caller gets an empty string.
    EXPECT_TRUE(file) << "cannot read " << path;
    std::ostringstream text;
    text << file.rdbuf();
    return text.str();
}

GameRun::GameRun() : Program("velmora") {
    // The developer may have played the game of this build.
    removeData("cache");
    removeData("velmora.log");
    setVariable("OSP_SCREEN", "640x360");
    setVariable("OSP_UNPACED", "1");
}

void GameRun::writeData(std::string_view name, std::string_view contents) const {
    root().write("data/" + std::string(name), contents);
}

void GameRun::writeData(std::string_view name, std::span<std::byte const> contents) const {
    root().write("data/" + std::string(name), contents);
}

void GameRun::addData(std::string const& folder) const {
    std::error_code error;
    // Without `overwrite_existing` a file that is already in the data folder would stop the
    // copying with an error.
    files::copy(inSourceTree(folder), dataPath(),
                files::copy_options::recursive | files::copy_options::overwrite_existing, error);
    EXPECT_FALSE(error) << "cannot copy " << folder << ": " << error.message();
}

void GameRun::removeData(std::string_view name) const {
    std::error_code ignored;
    files::remove_all(dataPath(name), ignored);
}

void GameRun::setParameter(std::string const& name, std::string const& text) {
    // The name goes in as it is and must be a valid Lua field name. When a name is set twice, the
    // later statement wins.
    _parameters += "test.parameters." + name + " = " + luaString(text) + "\n";
}

void GameRun::setParameter(std::string const& name, int number) {
    _parameters += "test.parameters." + name + " = " + std::to_string(number) + "\n";
}

testing::AssertionResult GameRun::runScript(std::string const& script, std::string const& events,
                                            std::vector<std::string> arguments) {
    return runScriptText(readSourceFile(script), events, std::move(arguments));
}

testing::AssertionResult GameRun::runScriptText(std::string_view source, std::string const& events,
                                                std::vector<std::string> arguments) {
    writeData("scripts/test/Test.lua", readSourceFile("tests/support/game/Test.lua"));
    writeData("scripts/test/Settings.lua", _parameters + expectedShots(events));
    writeData("scripts/test/Cases.lua", source);
    arguments.push_back("-lua.startup=test/Test.lua");
    int const status = run(events, arguments);
    return judge(status, output());
}

} // namespace support
