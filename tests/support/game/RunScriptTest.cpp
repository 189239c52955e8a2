#include "tests/support/game/GameRun.h"

#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>

/// run_script_test <script> [<data folder>...] [-- <argument of the game>...]
int main(int argc, char** argv) {
    if (argc < 2) {
        std::cerr << "usage: run_script_test <script> [<data folder>...] [-- <argument>...]\n";
        return 2;
    }
    std::filesystem::path script = std::filesystem::absolute(argv[1]);

    support::GameRun game;
    int index = 2;
    for (; index < argc && std::string_view(argv[index]) != "--"; ++index) {
        game.addData(argv[index]);
    }
    while (++index < argc) {
        game.addArgument(argv[index]);
    }
    if (std::ifstream eventFile{std::filesystem::path(script).replace_extension(".events")}) {
        std::ostringstream events;
        events << eventFile.rdbuf();
        game.setEvents(events.str());
    }

    testing::AssertionResult const outcome = game.runScript(script);
    std::cout << (outcome ? game.output() : outcome.message()) << '\n';
    return outcome && !testing::Test::HasFailure() ? 0 : 1;
}
