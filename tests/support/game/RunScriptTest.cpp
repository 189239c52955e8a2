/*
 * Runs one Lua test script in the game from the command line, with the events from a file of the
 * same name ending in ".events", if there is one.
 */
#include "tests/support/game/GameRun.h"

#include <algorithm>
#include <filesystem>
#include <iostream>

int main(int argc, char** argv) {
    if (argc < 2) {
        std::cerr << "usage: run_script_test <script> [<data folder>...] [-- <argument of the game>...]\n";
        return 2;
    }
    // A relative path would otherwise be looked up in the source tree instead of the current
    // folder.
    std::filesystem::path const script = std::filesystem::absolute(argv[1]);
    std::filesystem::path const eventFile = std::filesystem::path(script).replace_extension(".events");
    char** const end = argv + argc;
    char** const dashes = std::find(argv + 2, end, std::string_view("--"));

    support::GameRun game;
    std::for_each(argv + 2, dashes, [&](char const* folder) { game.addData(folder); });
    std::string const events = exists(eventFile) ? support::readSourceFile(eventFile) : "";
    std::vector<std::string> const arguments(dashes == end ? end : dashes + 1, end);

    testing::AssertionResult const outcome = game.runScript(script, events, arguments);
    std::cout << (outcome ? game.output() : outcome.message()) << '\n';
    // A data folder that can't be copied shows only in HasFailure, not in the outcome.
    return outcome && !testing::Test::HasFailure() ? 0 : 1;
}
