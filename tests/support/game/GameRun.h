#pragma once

#include "tests/support/temp_folder/TempFolder.h"

#include <gtest/gtest.h>

#include <map>
#include <string>
#include <vector>

namespace support {

/// Runs the real game, headless, in a root folder of its own that starts with a copy of the sample data.
/// Plain Lua tests need only `add_script_tests`; this is for those with built data, a peer or a look at the
/// output.
///
///     support::PythonPeer server("tests/net/server.py");
///     support::GameRun game;
///     game.writeData("fonts/small.fnt", buildFont());
///     game.setParameter("port", server.readPort());    // test.parameters.port in the script
///     game.setEvents("10 touch down 0 100 50\n20 shot pressed.png");
///     ASSERT_TRUE(game.runScript("tests/net/Login.lua"));
///     checkPicture(game.path("pressed.png"));
class GameRun {
public:
    GameRun();

    /// The full path of a file of the root folder, which is also the game's working folder.
    std::string path(std::string_view name) const { return _root.path(name); }
    /// The full path of what the game sees as "/<name>".
    std::string dataPath(std::string_view name = {}) const { return path("data/" + std::string(name)); }

    void writeData(std::string_view name, std::string_view contents) const;
    void writeData(std::string_view name, std::span<std::byte const> contents) const;
    /// Copies a folder's files over the data folder. A relative path starts at the root of the source tree.
    void addData(std::string const& folder) const;
    /// Removes a file or a whole folder.
    void removeData(std::string_view name) const;

    /// Lines of the platform's event file. A script test goes on until all their screenshots are taken.
    void setEvents(std::string lines) { _events = std::move(lines); }
    void addArgument(std::string argument) { _arguments.push_back(std::move(argument)); }
    /// The game runs unpaced on a 640x360 screen, unless OSP_UNPACED or OSP_SCREEN say otherwise.
    void setEnvironment(std::string const& name, std::string value) { _environment[name] = std::move(value); }

    void setParameter(std::string const& name, std::string const& text);
    void setParameter(std::string const& name, int number);

    /// Runs the game until it ends by itself or by a "quit" event. Gives its exit status, or -1 when it
    /// crashed or hung. It may be run again, and finds the files that it left.
    int run();

    /// Runs the cases of a Lua test script (see Test.lua) in place of the start-up script. Succeeds when all
    /// pass, no Lua error was logged and the game has ended in good order. A relative path starts at the
    /// source tree's root.
    testing::AssertionResult runScript(std::string const& script);
    /// The same with the script's text.
    testing::AssertionResult runScriptText(std::string_view source);

    /// All that the latest run has printed, its log included.
    std::string const& output() const { return _output; }

private:
    int _run(std::vector<std::string> const& extraArguments);
    std::string _settingsScript() const;

    TempFolder _root;
    std::string _events;
    std::vector<std::string> _arguments;
    std::map<std::string, std::string> _environment;
    /// As Lua statements.
    std::string _parameters;
    std::string _output;
};

} // namespace support
