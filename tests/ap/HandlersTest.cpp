// What the scripts hear, and when, while fingers come and go and handlers change the points.

#include "ArenaFixture.h"

namespace ap {
namespace {

// The notes name a point by its priority, so the number given to orb(), 1 if left out, is what
// tells points apart in heard(). Some tests replace these handlers in Lua later on.
class Handlers : public ArenaFixture {
protected:
    Handlers() {
        // The catch swaps the touch for a dummy, so that the finger can't catch the point again,
        // and then the physics, so that the point follows the finger.
        run(R"(-- Catches a point as the sample does.
               function listener:onCaught(point)
                   note("caught " .. point:getPriority())
                   become(point, ap.PTT_DUMMY)
                   become(point, ap.PP_FOLLOW)
               end
               function listener:onTouchUp(point) note("let go " .. point:getPriority()) end
               function orb(x, y, number)
                   local point = spawn(x, y, {touch = ap.PTT_SPHERE, event = "onCaught"})
                   point:setPriority(number or 1)
                   return point
               end)");
    }

    /// Frames in which the game is idle, so that only the devices are updated.
    void idle(int count = 1) const {
        for (int frame = 0; frame < count; ++frame) {
            devices->update();
        }
    }
};

TEST_F(Handlers, APointThatWasLetGoIgnoresTheNextFingerWithTheSameId) {
    run("first = orb(200, 200)");
    touch(Finger::Begin, 0, {200, 200});
    step(0, 2);
    touch(Finger::End, 0, {200, 200});
    step(0, 2);
    // Finger ids are reused. Had the point not let go for good at the lift, this finger would drag
    // it to (900, 400).
    touch(Finger::Begin, 0, {900, 400});
    step(0, 5);
    EXPECT_THAT(point("first").getScreenPos(), IsAt(200, 200));
    EXPECT_THAT(heard(), ElementsAre("caught 1", "let go 1"));

    run("second = orb(900, 400, 2)");
    step(0, 2);
    // The lift and the new touch reach the devices in separate updates, with no update of the
    // points between them. When the points look again, finger 0 is down, and that alone doesn't
    // show that it is another finger.
    touch(Finger::End, 0, {900, 400});
    idle();
    touch(Finger::Begin, 0, {500, 100});
    idle();
    step(0, 5);
    EXPECT_THAT(point("second").getScreenPos(), IsAt(900, 400))
        << "the fingers changed while the game was idle";
    EXPECT_THAT(heard(), ElementsAre("caught 2", "let go 2"));
}

TEST_F(Handlers, EveryTrailThatStartsEndsOnceForTheSameListener) {
    listenFor({"onTrailStart", "onTrailEnd"});
    touch(Finger::Begin, 0, {1, 1});
    step();
    touch(Finger::End, 0, {1, 1});
    idle();
    touch(Finger::Begin, 0, {1, 1});
    idle(2);
    step(0, 2);
    EXPECT_THAT(heard(), ElementsAre("onTrailStart 0", "onTrailEnd 0", "onTrailStart 0"));

    touch(Finger::End, 0, {1, 1});
    touch(Finger::Begin, 0, {1, 1});
    step(0, 2);
    EXPECT_THAT(heard(), ElementsAre("onTrailEnd 0", "onTrailStart 0")) << "another finger in the same frame";

    // The same Lua table in a new luax.Object counts as a new listener, so the end of a trail that
    // began before the exchange isn't passed on.
    run("points:unregisterListener(1) points:registerListener(1, luax.Object(listener))");
    touch(Finger::End, 0, {1, 1});
    step(0, 2);
    EXPECT_THAT(heard(), IsEmpty()) << "a new listener hasn't heard of its start";

    // No update of the points ran while this finger was down, so neither its start nor its end is
    // told.
    touch(Finger::Begin, 0, {1, 1});
    idle(2);
    touch(Finger::End, 0, {1, 1});
    step(0, 2);
    EXPECT_THAT(heard(), IsEmpty()) << "a tap that ends the pause belongs to that";
}

TEST_F(Handlers, AListenerThatTakesOverHearsTheEndOfWhatTheOldOneHeardBegin) {
    // takeOver() registers over the old listener without unregistering it first. That hands on the
    // open trails, in contrast to the unregister and register pair in the test above.
    run(R"(function takeOver()
               points:registerListener(1, luax.Object({
                   onTrailStart = function(_, finger) note("second start " .. finger) end,
                   onTrailEnd = function(_, finger) note("second end " .. finger) end,
               }))
           end
           function register() points:registerListener(1, luax.Object(listener)) end
           points:unregisterListener(1))");
    listenFor({"onTrailStart", "onTrailEnd"});
    // Finger 0 starts while nobody is registered, so its end is told to nobody. Finger 1 starts
    // with the first listener and ends with the second.
    touch(Finger::Begin, 0, {1, 1});
    step();
    run("register()");
    touch(Finger::Begin, 1, {1, 1});
    step();
    run("takeOver()");
    touch(Finger::Begin, 2, {1, 1});
    step();
    for (uint32_t const finger : {0, 1, 2}) {
        touch(Finger::End, finger, {1, 1});
    }
    step(0, 2);
    EXPECT_THAT(heard(), ElementsAre("onTrailStart 1", "second start 2", "second end 1", "second end 2"));

    // The second listener gets what follows the call to takeOver(): the end of finger 0 and the
    // whole tap of finger 1.
    run(R"(register()
           function listener:onTrailStart(finger) note("aims " .. finger) takeOver() end)");
    for (uint32_t const finger : {0, 1}) {
        touch(Finger::Begin, finger, {1, 1});
        touch(Finger::End, finger, {1, 1});
    }
    step(0, 2);
    EXPECT_THAT(heard(), ElementsAre("aims 0", "second end 0", "second start 1", "second end 1"))
        << "taps within the frame in which it takes over";

    run(R"(register()
           function listener:onTrailStart(finger) note("leaves " .. finger) points:unregisterListener(1) end)");
    touch(Finger::Begin, 0, {1, 1});
    touch(Finger::Begin, 1, {1, 1});
    step(0, 2);
    EXPECT_THAT(heard(), ElementsAre("leaves 0"));
}

TEST_F(Handlers, AFingerThatLiftsDoesNotCatchWhatCameAfterIt) {
    run("waiting = spawn(300, 200, {touch = ap.PTT_SPHERE, event = 'onCaught', inactive = true})");
    touch(Finger::Begin, 0, {300, 200});
    step();
    touch(Finger::End, 0, {300, 200});
    // The devices know of the lift now, but the points don't yet when the script puts two of them
    // under the old touch. Neither may be caught in the updates that follow.
    devices->update();
    // A menu's button starts a duel, before the points' own update.
    run("orb(300, 200, 2) waiting:activate()");
    manager->update(0);
    step(0, 2);
    EXPECT_THAT(heard(), IsEmpty());

    touch(Finger::Begin, 0, {300, 200});
    touch(Finger::End, 0, {300, 200});
    step(0, 3);
    EXPECT_THAT(heard(), ElementsAre("caught 0", "caught 2", "let go 0", "let go 2")) << "a quick tap";
}

TEST_F(Handlers, APointThatAppearsUnderAFingerStillHearsThatLift) {
    // This handler leaves the sphere touch in place, so the point can be caught again while the
    // finger rests on it. The check keeps its follow physics from being replaced then.
    run("function listener:onCaught(point) if point:getPhysicType() ~= ap.PP_FOLLOW then become(point, "
        "ap.PP_FOLLOW) end end");
    touch(Finger::Begin, 0, {200, 200});
    step();
    run("orb(200, 200)");
    step(0, 2);
    touch(Finger::End, 0, {200, 200});
    step(0, 3);
    EXPECT_THAT(heard(), ElementsAre("let go 1"));
}

TEST_F(Handlers, WhatIsEndedOrRemovedHearsNothingMoreInThatFrame) {
    // Point 1 ends 3, removes 2 and itself, and adds 4 while the touches are being handled.
    // Nothing more is told in that frame, not even to point 1 about finger 1. Point 4 has its turn
    // in the next, once for each finger.
    run(R"(function listener:onCaught(point, finger)
               note("caught " .. point:getPriority() .. " by " .. finger)
               if point:getPriority() == 1 then
                   third:deactivate()
                   points:removePoint(1, second:id())
                   points:removePoint(1, point:id())
                   orb(200, 200, 4)
               end
           end
           orb(200, 200, 1)
           second, third = orb(200, 200, 2), orb(200, 200, 3))");
    touch(Finger::Begin, 0, {200, 200});
    touch(Finger::Begin, 1, {200, 200});
    step();
    EXPECT_THAT(heard(), ElementsAre("caught 1 by 0"));
    step();
    EXPECT_THAT(heard(), ElementsAre("caught 4 by 0", "caught 4 by 1"));

    // Orb 4 still lies under both fingers and goes on noting its catches, so the notes are
    // searched for the fusion and not compared as a whole.
    run(R"(function listener:onFusion(first, second)
               note("fused " .. first:getPriority() .. second:getPriority())
               points:removePoint(1, second:id())
           end
           manyOrbs = {orb(0, 0, 5), orb(0, 0, 6)}
           for _, point in ipairs(manyOrbs) do become(point, ap.PP_FOLLOW) end)");
    step();
    EXPECT_THAT(heard(), testing::Contains("fused 56"));
    step();
    EXPECT_THAT(heard(), testing::Not(testing::Contains("fused 65")));
}

} // namespace
} // namespace ap
