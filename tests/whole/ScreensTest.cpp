// The sample's other ways: parrying, losing, its buttons and the back key; and what a busy frame allocates.

#include "tests/support/memory/AllocationCounter.h"
#include "tests/support/python_peer/PythonPeer.h"
#include "tests/whole/Complaints.h"
#include "tests/whole/PlayedSample.h"

#include <gmock/gmock.h>

namespace {

using platform::TouchPhase;

class SampleScreens : public whole::PlayedSample {
protected:
    static constexpr Place playButton = {330, 370};
    static constexpr Place againButton = {440, 610};
    static constexpr Place menuButton = {840, 610};
    static constexpr Place firstOrb = {192, 540};
    static constexpr Place lastOrb = {1088, 540};
    static constexpr Place firstBolt = {320, 324};

    void enterDuel() {
        await("The menu is open.");
        tap(playButton);
    }
};

TEST_F(SampleScreens, APlayerParriesLosesAndFindsHisWayBack) {
    // Each orb that lands is answered with one deadly bolt.
    changeRules(R"(
        function PracticeRival:update() end
        function PracticeRival:onOrbLanded() self.duel:castBolt(Rules.fullHealth) end
        local onParried = Duel.onParried
        function Duel:onParried()
            onParried(self)
            print("Parried.")
        end)");
    enterDuel();
    await("The duel begins.");
    tap(firstOrb);
    touch(TouchPhase::Down, firstBolt);
    await("Parried.");
    touch(TouchPhase::Up, firstBolt);
    tap(lastOrb);
    await("The duel is over: defeat, score 250, health 0 to 100.");

    tap(againButton);
    await("The duel begins.");
    tap(firstOrb);
    await("The duel is over: defeat, score 100, health 0 to 100.");

    tap(menuButton);
    await("The menu is open. The best score is 250.");
    tap(playButton);
    await("The duel begins.");
    pressBackKey();
    await("The menu is open.");
    EXPECT_EQ(play(), 0);
    EXPECT_THAT(whole::complaintsIn(output.text()), testing::IsEmpty());
}

TEST_F(SampleScreens, ALoginThatTheServerRefusesEndsTheDuel) {
    // This one knows nothing of logins.
    support::PythonPeer server("tests/support/peers/http_rpc.py");
    changeRules(
        "function RemoteRival.readOptions() return { host = '127.0.0.1', me = 'a', rival = 'b', port = " +
        std::to_string(server.readPort()) +
        " } end\n"
        // An opponent may send a null text, and an error here would end the game.
        "RemoteRival.receive({ duel = { isRunning = function() return true end } }, nil)");
    enterDuel();
    await("The duel is over: abandoned");
    EXPECT_EQ(play(), 0);
    EXPECT_THAT(output.text(), testing::Not(testing::HasSubstr("The duel begins.")));
}

TEST_F(SampleScreens, ABusyFrameAllocatesNothingButTrailPoints) {
    // A finger drags an orb about while a bolt flies, the camera shakes, sparks fly and sounds ring out.
    changeRules(R"(
        Rules.boltFlightTime = 1000
        function addTrail() end
        -- A change of animation is no steady frame: it records the pose that it starts from.
        function Stage:animate() end
        local onCaught = Orbs.onCaught
        function Orbs:onCaught(point, finger)
            onCaught(self, point, finger)
            self.duel:castBolt(1)
            self.duel:onOrbLanded(3)
            print("Caught.")
        end)");
    auto const dragAbout = [&](int moveCount) {
        for (int move = 0; move < moveCount; ++move) {
            touch(TouchPhase::Move, {100 + move % 4 * 30, 400 - move % 3 * 40});
        }
    };
    support::AllocationCounter allocations;
    enterDuel();
    await("The duel begins.");
    touch(TouchPhase::Down, firstOrb);
    await("Caught.");
    dragAbout(4);
    then([&] { allocations.reset(); });
    dragAbout(16);
    then([&] { EXPECT_EQ(allocations.count(), 0u) << allocations.report(); });
    EXPECT_EQ(play(), 0);
}

} // namespace
