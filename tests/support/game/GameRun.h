#pragma once

#include "tests/support/program/Program.h"

#include <gtest/gtest.h>

namespace support {

/// The real game, headless and unpaced on a 640x360 screen, over its own copy of the sample data.
/// Plain Lua tests need only `add_script_tests`; this is for those with built data, a peer or a look at the
/// output.
///
///     support::PythonPeer server("tests/net/server.py");
///     support::GameRun game;
///     game.writeData("fonts/small.fnt", buildFont());
///     game.setParameter("port", server.readPort());    // test.parameters.port in the script
///     ASSERT_TRUE(game.runScript("tests/net/Login.lua", "10 touch down 0 100 50\n20 shot pressed.png"));
///     EXPECT_THAT(game.shot("pressed.png").at(100, 50), support::isNear({255, 0, 0}));
class GameRun : public Program {
public:
    GameRun();

    /// The full path of what the game sees as "/<name>".
    std::string dataPath(std::string_view name = {}) const {
        return root().path("data/" + std::string(name));
    }

    void writeData(std::string_view name, std::string_view contents) const;
    void writeData(std::string_view name, std::span<std::byte const> contents) const;
    /// Copies a folder's files over the data folder. A relative path starts at the root of the source tree.
    void addData(std::string const& folder) const;
    /// Removes a file or a whole folder.
    void removeData(std::string_view name) const;

    void setParameter(std::string const& name, std::string const& text);
    void setParameter(std::string const& name, int number);

    /// Runs the cases of a Lua test script (see Test.lua) in place of the start-up script. The game ends by
    /// itself once they are done and the events' screenshots are taken. Succeeds when all cases pass, no Lua
    /// error was logged and the game has ended in good order. A relative path starts at the root of the
    /// source tree.
    testing::AssertionResult runScript(std::string const& script, std::string const& events = {},
                                       std::vector<std::string> arguments = {});
    /// The same with the script's text.
    testing::AssertionResult runScriptText(std::string_view source, std::string const& events = {},
                                           std::vector<std::string> arguments = {});

private:
    /// As Lua statements.
    std::string _parameters;
};

/// The whole of a file; one that is missing fails the test. A relative path starts at the root of the source
/// tree.
std::string readSourceFile(std::string const& path);

} // namespace support
