// The sample under a long rain of random input, inside this process, where its memory can be watched.

#include "game/gm/Application.h"
#include "tests/endurance/RandomPlayer.h"
#include "tests/endurance/SlowBuild.h"
#include "tests/support/in_process_game/InProcessGame.h"
#include "tests/support/memory/PoolBalance.h"
#include "tests/support/python_peer/PythonPeer.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <iostream>

namespace {

using testing::HasSubstr;
using testing::Not;

constexpr unsigned seed = 1;
int const soakFrames = endurance::isSlowBuild() ? 480 : 20'000;
int const framesBetweenRestarts = endurance::isSlowBuild() ? 120 : 500;

/// Every other duel is fought through the servers. Unpaced frames are short, so the duel is hurried.
constexpr char const* startupScript = R"(
    loadAndImport("startup.lua")
    Rules.orbFlightTime, Rules.orbReturnTime, Rules.boltFlightTime = 0.05, 0.05, 0.2
    Rules.practiceCastPause, Rules.shortestLoading = 0.2, 0
    local duels = 0
    function RemoteRival.readOptions()
        duels = duels + 1
        local port = tonumber(getOption("port"))
        return duels % 2 == 0 and { host = "127.0.0.1", port = port, me = "anna", rival = "bert" }
    end
    -- Only the test ends the game.
    terminate.terminate = function() end
)";

class Soak : public support::InProcessGame {
protected:
    Soak() {
        folder.writeData("scripts/soak.lua", startupScript);
        folder.root().write("soak.events", endurance::RandomPlayer(seed).play(3 * soakFrames));
        setenv("OSP_EVENTS", folder.root().path("soak.events").c_str(), 1);
        setenv("OSP_SCREEN", endurance::RandomPlayer::screenSize, 1);
        crt::detail::setCommandLine(_commandLine.c_str());
    }

    /// Gives the bytes in use just after each restart of the scripts.
    static std::vector<size_t> playAndRestart(int frameCount, support::PoolBalance const& balance) {
        std::vector<size_t> bytes;
        int const status = run([&](int frame) {
            if ((frame + 1) % framesBetweenRestarts == 0) {
                gm::getApp()->setScriptRestartRequested(true);
            } else if (frame % framesBetweenRestarts == 0 && frame > 0) {
                support::IgnoreAllocations const ignore;
                bytes.push_back(balance.liveBytes());
            }
            return frame < frameCount;
        });
        EXPECT_EQ(status, 0);
        return bytes;
    }

private:
    support::PythonPeer _server{"tests/endurance/flapping_server.py"};
    std::string _commandLine = "velmora -lua.startup=soak.lua -port=" + std::to_string(_server.readPort());
};

TEST_F(Soak, RandomPlayKeepsMemoryFlatAndLeavesNothingBehind) {
    // Static objects are made in a first run, and last until the process ends.
    playAndRestart(framesBetweenRestarts, support::PoolBalance());

    support::PoolBalance const balance;
    std::vector<size_t> const bytes = playAndRestart(soakFrames, balance);
    size_t const blocksLeft = balance.liveBlocks();
    std::string const owners = balance.report();
    EXPECT_EQ(blocksLeft, 0u) << owners;

    // Effects that are still fading come and go, so it is the low points that must not rise.
    constexpr size_t slack = 128 * 1024;
    std::cout << "Bytes after each restart: " << testing::PrintToString(bytes) << '\n';
    ASSERT_EQ(std::ssize(bytes), soakFrames / framesBetweenRestarts);
    auto const middle = bytes.begin() + std::ssize(bytes) / 2;
    EXPECT_LE(*std::min_element(middle, bytes.end()), *std::min_element(bytes.begin(), middle) + slack);

    std::string const log = output.text();
    EXPECT_THAT(log, HasSubstr(endurance::isSlowBuild() ? "The duel begins." : "The duel is over"));
    for (char const* complaint : {"Fatal", "resources leak", "not all components are terminated"}) {
        EXPECT_THAT(log, Not(HasSubstr(complaint)));
    }
}

} // namespace
