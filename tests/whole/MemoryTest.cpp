/*
 * Runs the sample's duel inside the test's process and checks that frames allocate nothing once it
 * has warmed up.
 */
#include "tests/support/in_process_game/InProcessGame.h"
#include "tests/support/memory/AllocationCounter.h"

#include <gmock/gmock.h>

namespace {

using testing::HasSubstr;
using SampleMemory = support::InProcessGame;

TEST_F(SampleMemory, ASteadyFrameOfTheDuelAllocatesNothing) {
    constexpr int warmUpFrames = 40;
    // Opens the duel in place of the menu and without a minimum loading time, so it has begun by
    // frame 40; the 40 frames after that are counted.
    folder.writeData("scripts/steady.lua", R"(
        loadAndImport("startup.lua")
        Rules.shortestLoading = 0
        Game.showMenu = Game.startDuel)");
    crt::detail::setCommandLine("velmora -lua.startup=steady.lua");
    support::AllocationCounter allocations;
    run([&](int frame) {
        if (frame == warmUpFrames) {
            EXPECT_THAT(output.text(), HasSubstr("The duel begins."));
            allocations.reset();
        } else if (frame == 2 * warmUpFrames) {
            EXPECT_EQ(allocations.count(), 0u) << allocations.report();
        }
        return frame < 2 * warmUpFrames;
    });
}

} // namespace
