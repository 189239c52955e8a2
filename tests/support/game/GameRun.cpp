#include "tests/support/game/GameRun.h"

#include "tests/support/BuildPaths.h"

#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <sstream>

namespace support {
namespace {

namespace files = std::filesystem;

/// Less than ctest allows, so that a game that hangs still gets its output shown.
constexpr unsigned timeLimitSeconds = 240;

constexpr char const* outputFile = "output.txt";
constexpr char const* passedMark = "ALL CASES PASSED";
constexpr char const* errorsAllowedMark = "LUA ERRORS ARE EXPECTED";

/// What somebody who has played the game of this build leaves in its data folder.
constexpr char const* leftByPlaying[] = {"app-registry.ini", "cache", "velmora.log"};

/// Signs that the game hasn't ended in good order.
constexpr char const* exitComplaints[] = {"not all components are terminated", "resources leak in program"};

files::path inSourceTree(std::string const& path) {
    return files::path(sourceDir) / path;
}

std::string readFile(files::path const& path) {
    std::ifstream file(path);
    EXPECT_TRUE(file) << "cannot read " << path;
    std::ostringstream text;
    text << file.rdbuf();
    return text.str();
}

std::vector<std::string> wordsOf(std::string const& text) {
    std::istringstream stream(text);
    return {std::istream_iterator<std::string>(stream), {}};
}

std::string luaString(std::string const& text) {
    return "[==[" + text + "]==]";
}

/// Starts the command in `folder`, with all its output going to a file there.
pid_t spawn(std::vector<std::string> command, std::string const& folder) {
    std::vector<char*> words;
    for (std::string& word : command) {
        words.push_back(word.data());
    }
    words.push_back(nullptr);

    pid_t const child = fork();
    if (child == 0) {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        alarm(timeLimitSeconds);
        if (chdir(folder.c_str()) == 0) {
            int const output = open(outputFile, O_WRONLY | O_CREAT | O_TRUNC | O_APPEND | O_CLOEXEC, 0644);
            dup2(output, STDOUT_FILENO);
            dup2(output, STDERR_FILENO);
            execvp(words[0], words.data());
        }
        _exit(127);
    }
    return child;
}

} // namespace

GameRun::GameRun() {
    addData(std::string(buildDir) + "/share/velmora/data");
    for (char const* name : leftByPlaying) {
        removeData(name);
    }
    _environment = {
        {"OSP_APP_ROOT", _root.path()}, {"OSP_AUDIO_OUT", ""},     {"OSP_EVENTS", path("events.txt")},
        {"OSP_HEADLESS", "1"},          {"OSP_SCREEN", "640x360"}, {"OSP_UNPACED", "1"},
    };
}

void GameRun::writeData(std::string_view name, std::string_view contents) const {
    _root.write("data/" + std::string(name), contents);
}

void GameRun::writeData(std::string_view name, std::span<std::byte const> contents) const {
    _root.write("data/" + std::string(name), contents);
}

void GameRun::addData(std::string const& folder) const {
    std::error_code error;
    files::copy(inSourceTree(folder), dataPath(),
                files::copy_options::recursive | files::copy_options::overwrite_existing, error);
    EXPECT_FALSE(error) << "cannot copy " << folder << ": " << error.message();
}

void GameRun::removeData(std::string_view name) const {
    std::error_code ignored;
    files::remove_all(dataPath(name), ignored);
}

void GameRun::setParameter(std::string const& name, std::string const& text) {
    _parameters += "test.parameters." + name + " = " + luaString(text) + "\n";
}

void GameRun::setParameter(std::string const& name, int number) {
    _parameters += "test.parameters." + name + " = " + std::to_string(number) + "\n";
}

int GameRun::run() {
    return _run({});
}

int GameRun::_run(std::vector<std::string> const& extraArguments) {
    _root.write("events.txt", _events + "\n");

    std::vector<std::string> command = {"env"};
    for (auto const& [name, value] : _environment) {
        command.push_back(name + "=" + value);
    }
    for (auto const& words :
         {wordsOf(emulator), {std::string(buildDir) + "/bin/velmora"}, _arguments, extraArguments}) {
        command.insert(command.end(), words.begin(), words.end());
    }

    int status = 0;
    pid_t const game = spawn(command, _root.path());
    bool const exited = game > 0 && waitpid(game, &status, 0) == game && WIFEXITED(status);
    _output = _root.read(outputFile);
    return exited ? WEXITSTATUS(status) : -1;
}

std::string GameRun::_settingsScript() const {
    std::string script = _parameters;
    std::istringstream lines(_events);
    for (std::string line; std::getline(lines, line);) {
        if (std::vector<std::string> const words = wordsOf(line); words.size() == 3 && words[1] == "shot") {
            script += "test.expectShot(" + luaString(words[2]) + ")\n";
        }
    }
    return script;
}

testing::AssertionResult GameRun::runScript(std::string const& script) {
    return runScriptText(readFile(inSourceTree(script)));
}

testing::AssertionResult GameRun::runScriptText(std::string_view source) {
    writeData("scripts/test/Test.lua", readFile(inSourceTree("tests/support/game/Test.lua")));
    writeData("scripts/test/Settings.lua", _settingsScript());
    writeData("scripts/test/Cases.lua", source);
    int const status = _run({"-lua.startup=test/Test.lua"});

    auto const printed = [this](char const* text) { return _output.find(text) != std::string::npos; };
    auto const failure = [this](auto const& why) {
        return testing::AssertionFailure() << _output << '\n' << why;
    };
    if (status != 0) {
        return failure("The game ended with status ") << status << " (-1 is a crash or the time limit).";
    }
    if (!printed(passedMark)) {
        return failure("Not all cases have passed.");
    }
    if (printed("Fatal ####: lua") && !printed(errorsAllowedMark)) {
        return failure("A Lua error was logged.");
    }
    if (std::ranges::any_of(exitComplaints, printed)) {
        return failure("Something was left running at the end.");
    }
    return testing::AssertionSuccess();
}

} // namespace support
