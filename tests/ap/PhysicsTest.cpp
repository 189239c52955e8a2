/*
 * Checks where points go: first the conversion of coordinates, then motions that run by
 * themselves, then those that a finger drives. Expected positions are worked out from the screen
 * of 1024 by 512 pixels, the camera and the step times, and compared with getScreenPos() and
 * getFlightPath(). A scene node serves as a movable anchor, and some tests destroy it to see what
 * its followers do. The global random generator is reset for the tests that use the node, so the
 * order in which a physics draws its numbers is part of what they check.
 */
#include "ArenaFixture.h"
#include "game/ap/screen/ScreenCoordinates.h"
#include "gfx/SceneNode.h"
#include "math/RandGen.h"

namespace ap {
namespace {

/// The game camera stands 10 units before the origin and sees 45 degrees of height, with x mirrored.
constexpr float pixelsPerUnit = 256 / (10 * 0.41421356f);

class Physics : public ArenaFixture {
protected:
    Physics() {
        lua.setGlobal("node", node.get());
        math::RandGen::getGlobal() = {};
    }

    // The inverse of the camera's projection. Both axes flip, since x is mirrored and y grows
    // upwards: (600, 200) gives x = -88 / 61.8 = -1.42 and y = 56 / 61.8 = 0.91.
    void moveNodeTo(float x, float y) const {
        node->setPos({(512 - x) / pixelsPerUnit, (256 - y) / pixelsPerUnit, 0});
    }

    std::unique_ptr<gfx::SceneNode> node = std::make_unique<gfx::SceneNode>();
};

// The generator's first four words, as fractions. They are published with the algorithm.
constexpr double draws[] = {3701687786 / 0x1p32, 458299110 / 0x1p32, 2500872618 / 0x1p32,
                            3633119408 / 0x1p32};

TEST_F(Physics, CoordinatesConvertAndProject) {
    EXPECT_THAT(screenToUCS({512, 128}), IsAt(0.5, 0.25));
    EXPECT_THAT(UCSToScreen({1, 0.5}), IsAt(1024, 256));
    cam::Camera const& eye = *camera->getCamera();
    EXPECT_THAT(transformToUCS({0, 128 / pixelsPerUnit, 0}, eye), support::IsNear(math::Vector2(0.5, 0.25)));
    moveNodeTo(600, 200);
    EXPECT_THAT(getPosFromNode(*node, {1, 0, 0}), IsAt(600 - pixelsPerUnit, 200));

    // In view space x isn't mirrored, and the third value returned is the depth. A point 100 units
    // aside at depth 1 would land far outside and is held at the screen's edge. Depth 0 can't be
    // divided by and gives the zero vector.
    EXPECT_THAT(projectFromView(eye, {1, 1, -10}, 1024, 512),
                IsWithin(0.01f, math::Vector3(512 + pixelsPerUnit, 256 - pixelsPerUnit, 10)));
    EXPECT_EQ(projectFromView(eye, {100, -100, -1}, 1024, 512), math::Vector3(1024, 512, 1));
    EXPECT_EQ(projectFromView(eye, {1, 1, 0}, 1024, 512), math::vZero);

    EXPECT_NEAR(getDepthScale(2, 8), 0.25, 1e-4);
    EXPECT_EQ(getDepthScale(0, 8), 1);
    EXPECT_EQ(getDepthScale(2, 0), 1);
}

TEST_F(Physics, FixedPointsTimeOutOneUpdateLateAndThenAlways) {
    listenFor({"onFixedTimeout"});
    run("tune{fixedLifeTime = 1}");
    ActionPoint const& fixed = point("spawn(100, 200)");
    step(0.4f, 3);
    EXPECT_THAT(heard(), IsEmpty());
    // 1.2 s have passed by now, but the update that uses up the lifetime stays silent. The fourth
    // and the fifth both report, so a handler has to expect repeated calls.
    step(0.4f, 2);
    EXPECT_EQ(heard().size(), 2u);
    EXPECT_THAT(fixed.getScreenPos(), IsAt(100, 200));
    EXPECT_THAT(fixed.getFlightPath().finish, IsAt(110, 210));
}

TEST_F(Physics, SlightlyMovingPointsWobbleByTheirRemainingTime) {
    listenFor({"onFixedTimeout"});
    run("tune{fixedLifeTime = 1}");
    ActionPoint const& wobbling = point("spawn(100, 200, {physics = ap.PP_SLIGHTLY_MOVING})");
    for (double const remaining : {1.0, 0.5, 0.0}) {
        // Both axes share the phase from the first draw, but each has its own rate between 0.5 and
        // 3. With no time remaining only the phase counts: 8 * sin(2 pi * 0.862) = -6.1 on both
        // axes.
        auto const wobble = [&](double draw) {
            return 8 * std::sin(remaining * (0.5 + 2.5 * draw) + draws[0] * 2 * M_PI);
        };
        EXPECT_THAT(wobbling.getScreenPos(), IsAt(100 + wobble(draws[1]), 200 + wobble(draws[2])));
        step(0.5f);
    }
    EXPECT_THAT(wobbling.getFlightPath().start, IsAt(100, 200));
    EXPECT_THAT(heard(), ElementsAre("onFixedTimeout"));
}

TEST_F(Physics, ADummyFollowsItsNodeAndStaysWhenThatIsGone) {
    moveNodeTo(300, 100);
    ActionPoint const& dummy =
        point("spawn(0, 0, {physics = ap.ActionPointPhysicsDummy.create(node, vec(0, 0), true)})");
    EXPECT_THAT(dummy.getScreenPos(), IsAt(300, 100)) << "before the first update";
    moveNodeTo(400, 150);
    step();
    // From here on the dummy has to live on the last position it read. Its path runs the other way
    // round than a fixed point's: the start lies 10 pixels off, not the finish.
    node.reset();
    step();
    EXPECT_THAT(dummy.getFlightPath().finish, IsAt(400, 150));
    EXPECT_THAT(dummy.getFlightPath().start, IsAt(410, 160));
    EXPECT_THAT(get<IPhysics>("ap.ActionPointPhysicsDummy.create(nil, vec(7, 9), false)").getPos(),
                IsAt(7, 9));
}

TEST_F(Physics, RadialPointsAccelerateAwayFromTheCentre) {
    run("function radial() local p = spawn(0, 0) points:setPointPhysic(p, ap.PP_RADIAL, node, nil, nil) "
        "return p end");
    ActionPoint const& radial = point("radial()");
    EXPECT_THAT(radial.getScreenPos(), IsAt(512, 256));
    // The node moves before the first step, and the flight starts from its new place. The
    // direction leads from the screen's centre to the node: (30, -40) / 50.
    moveNodeTo(512 + 30, 256 - 40);
    step(0.5f, 2);
    // 80 and then 112 pixels a second, along (0.6, -0.8).
    EXPECT_THAT(radial.getScreenPos(), IsAt(542 + 0.6 * 96, 216 - 0.8 * 96));

    // At the centre there is no direction to normalise, so the point goes straight down: 256 + 0.5
    // * 80 = 296.
    moveNodeTo(512, 256);
    ActionPoint const& central = point("radial()");
    step(0.5f);
    EXPECT_THAT(central.getScreenPos(), IsAt(512, 296));
}

TEST_F(Physics, GatheringArrivesInTimeAndEndsThePoint) {
    moveNodeTo(500, 300);
    ActionPoint const& gathered = point("spawn(0, 0, {drawing = ap.PD_FLASH, physics = "
                                        "ap.GatherPhysic.create(vec(100, 100), node, vec(0, 0), 1)})");
    // A quarter of the way from (100, 100) to (500, 300) is (200, 150). The node then goes in
    // mid-flight, so the target has to be remembered, and the long step must not overshoot it. The
    // point ends one update after its arrival, even if that update brings no time.
    step(0.25f);
    EXPECT_THAT(gathered.getScreenPos(), IsAt(200, 150));
    node.reset();
    step(2);
    EXPECT_THAT(gathered.getScreenPos(), IsAt(500, 300));
    EXPECT_EQ(gathered.getState(), PS_ACTIVE);
    step(0);
    EXPECT_EQ(gathered.getState(), PS_DEAD);
}

TEST_F(Physics, LoosePointsDriftDiagonallyOutwards) {
    listenFor({"onLooseFinish"});
    run("a, b = spawn(512, 256), spawn(511, 300) become(a, ap.PP_LOOSE) become(b, ap.PP_LOOSE)");
    step(0.25f);
    // 20 pixels in 0.25 s, split evenly over two axes. The centre itself counts as right and
    // below, while b, one pixel to the left, drifts left.
    float const leg = 20 / std::sqrt(2.0f);
    EXPECT_THAT(point("a").getScreenPos(), IsAt(512 + leg, 256 + leg));
    EXPECT_THAT(point("b").getScreenPos(), IsAt(511 - leg, 300 + leg));
    EXPECT_THAT(heard(), IsEmpty());
    step(0.25f, 2);
    EXPECT_EQ(heard().size(), 4u);
}

TEST_F(Physics, TrailPointsWaitAndThenCrossNearTheCentre) {
    ActionPoint const& crossing = point("spawn(0, 256, {physics = ap.PP_TRAIL})");
    // Both sides are drawn above one half, so the aim lies left of the centre and above it.
    double const aimX = 512 - 40 + 20 * draws[1];
    double const aimY = -40 + 20 * draws[3];
    double const length = std::hypot(aimX, aimY);
    // The aim lies 20 to 40 pixels from the centre on each axis. Draws 0 and 2 choose the sides, 1
    // and 3 the distances. The line from (0, 256) through the aim goes on to x = 1024, where y is
    // 256 - 49.9.
    EXPECT_THAT(crossing.getFlightPath().finish, IsAt(1024, 256 + aimY * 1024 / aimX));
    step(0.25f);
    EXPECT_THAT(crossing.getScreenPos(), IsAt(0, 256));
    step(0.5f, 2);
    EXPECT_THAT(crossing.getScreenPos(), IsAt(96 * aimX / length, 256 + 96 * aimY / length));
    EXPECT_THAT(crossing.getFlightPath().start, IsAt(0, 256));
}

TEST_F(Physics, TrailPointsOffTheScreenDieUnlessSomebodyListens) {
    listenFor({"onOutOfScreen"});
    moveNodeTo(512, 56);
    // From y = 56 to the lower side at 512 are 456 pixels, so a flight time of 2 s equals the
    // other point's 228 pixels a second. Both are outside after 2.1 s: the first is reported then
    // and again in the next update, the second dies.
    run(R"(heeded = spawn(0, 0, {physics = ap.TrailPhysics.createByNodeFixedFlightTime(node, vec(0, 0), 0, 2)})
           ignored = spawn(0, 0, {list = 2, physics = ap.TrailPhysics.createByNode(node, vec(0, 0), 228, 0, 0, 0)}))");
    EXPECT_THAT(point("ignored").getFlightPath().finish, IsAt(512, 512)) << "it never reaches a side";
    step(1);
    EXPECT_THAT(point("heeded").getScreenPos(), IsAt(512, 284));
    step(1.1f, 2);
    EXPECT_EQ(heard().size(), 2u);
    run("assert(heeded:getState() == ap.PS_ACTIVE and ignored:getState() == nil) heeded:forceDelete()");

    // A flight time of 0 gives no usable speed. The point is put just past the side, at 513, and
    // counts as outside in its first update.
    run("instant = spawn(0, 0, {physics = ap.TrailPhysics.createByNodeFixedFlightTime(node, vec(0, 0), 0, "
        "0)})");
    step(0);
    EXPECT_THAT(heard(), ElementsAre("onOutOfScreen"));
    EXPECT_THAT(point("instant").getScreenPos(), IsAt(512, 513));
}

TEST_F(Physics, ShotsReportTheirPathBackwardsAndDieOffTheScreen) {
    run("shot = spawn(700, 100) points:setActionPointComponent(shot, ap.PP_SHOOT, nil, vec(4, 3), nil)");
    ActionPoint const& shot = point("shot");
    // The shot flies 400 pixels a second along (0.8, 0.6). The path's finish is where it began.
    // The start lies 100 pixels along the path while 50 have been flown, and at the shot itself
    // after 200.
    step(0.125f);
    EXPECT_THAT(shot.getSpeed(), IsAt(320, 240));
    EXPECT_THAT(shot.getScreenPos(), IsAt(740, 130));
    EXPECT_THAT(shot.getFlightPath().finish, IsAt(700, 100));
    EXPECT_THAT(shot.getFlightPath().start, IsAt(780, 160));
    step(0.375f);
    EXPECT_THAT(shot.getFlightPath().start, IsAt(860, 220));
    EXPECT_NEAR(shot.getDistance(), 200, 0.01);
    step(1);
    run("assert(shot:getState() == nil)");
}

TEST_F(Physics, ThrownStarsLiveOnOffTheScreen) {
    listenFor({"onOutOfScreen"});
    ActionPoint const& star =
        point("spawn(0, 0, {physics = ap.ShurikenShootPhysics.create(vec(0, -2), vec(50, 150), 9)})");
    // The steps lead from y = 150 to 50, -50 and -150, so the last two end off the screen and are
    // both reported.
    step(0.25f, 3);
    EXPECT_THAT(star.getScreenPos(), IsAt(50, -150));
    EXPECT_NEAR(star.getDistance(), 100, 0.01);
    EXPECT_EQ(heard().size(), 2u);
}

TEST_F(Physics, FlightsInDepthArePerspectiveCorrectAndCanRicochet) {
    run(R"(function arrived(point) note("arrived " .. point:getPhysicType() - ap.PP_SHOOT_Z) end
           first = spawn(0, 0, {physics = ap.ShootPhysicZ.create(vec(112, 256), vec(712, 56), 1, 1, 3, luax.Object(arrived))}))");
    // Halfway on the screen alone would be (412, 156). The near part of the flight covers more of
    // the screen, so the point is already at (562, 106).
    step(0.5f);
    // Halfway from (-400, 0) at depth 1 to (600, -600) at depth 3 lies (100, -300) at depth 2.
    EXPECT_THAT(point("first").getScreenPos(), IsAt(512 + 50, 256 - 150));
    EXPECT_NEAR(point("first").getDistance(), std::hypot(450, 150), 0.01);

    run("second = spawn(0, 0, {physics = ap.ShootPhysicZ.createForRicochet(first:getPhysics(), vec(512, "
        "256), 1, 4, nil)})");
    EXPECT_THAT(heard(), IsEmpty());
    // The ricochet starts where the first flight is, at (100, -300) and depth 2. The 4 adds to
    // that depth: halfway to (0, 0) at depth 6 lies (50, -150) at depth 4.
    step(0.5f);
    EXPECT_THAT(point("second").getScreenPos(), IsAt(512 + 50 / 4.0, 256 - 150 / 4.0));
    step(0.5f);
    EXPECT_THAT(point("first").getScreenPos(), IsAt(712, 56));
    EXPECT_THAT(heard(), ElementsAre("arrived 0", "arrived 0"));
    run("assert(ap.ShootPhysicZ.createForRicochet(spawn(0, 0):getPhysics(), vec(0, 0), 1, 1, nil) == nil)");

    // Without a flight time the point is at its target at once, and with depths of 0 it is at its
    // start.
    EXPECT_THAT(get<IPhysics>("ap.ShootPhysicZ.create(vec(1, 2), vec(3, 4), 0, 1, 2, nil)").getPos(),
                IsAt(3, 4));
    EXPECT_THAT(get<IPhysics>("ap.ShootPhysicZ.create(vec(1, 2), vec(3, 4), 1, 0, 0, nil)").getPos(),
                IsAt(1, 2));
}

class FingerDriven : public ArenaFixture {
protected:
    /// A point at (200, 200) that finger 7 has caught there, and that has the physics from then on.
    ActionPoint& grab(std::string const& physics) {
        listenFor({"onTouchUp", "onShootSuccess", "onShootFailed"});
        run("function listener:onCaught(point) become(point, ap.PTT_DUMMY) become(point, ap." + physics +
            ") end");
        ActionPoint& caught = point("spawn(200, 200, {touch = ap.PTT_SPHERE, event = 'onCaught'})");
        touch(Finger::Begin, 7, {200, 200});
        step();
        return caught;
    }
};

// The physics runs before the touch pass, so it sees the finger one frame later.

TEST_F(FingerDriven, DraggedPointsHalveTheirDistanceAndSayWhetherTheyStillMoved) {
    ActionPoint& dragged = grab("PP_FOLLOW");
    touch(Finger::Move, 7, {328, 200});
    // The first frame still sees the finger at 200, the second halves the 128 pixels. This goes by
    // frames and not by time, as steps of 0 s move the point too. The speed is smoothed: a fifth
    // of the new movement, 128 / 1024 = 0.125, plus four fifths of the old speed, so it fades once
    // the finger rests.
    step(0, 2);
    EXPECT_THAT(dragged.getScreenPos(), IsAt(264, 200));
    EXPECT_NEAR(dragged.getSpeed().x, 0.2 * 0.125, 1e-6);
    touch(Finger::End, 7, {328, 200});
    step();
    EXPECT_THAT(dragged.getScreenPos(), IsAt(296, 200));
    EXPECT_NEAR(dragged.getSpeed().x, 0.8 * 0.2 * 0.125, 1e-6);
    step(1, 3);
    EXPECT_THAT(heard(), ElementsAre("onTouchUp true"));
    manager->setActionPointComponent(dragged, PTT_SPHERE, nullptr, nullptr);
    step();
    EXPECT_THAT(dragged.getScreenPos(), IsAt(312, 200)) << "it stands still without news of a finger";

    manager->setActionPointComponent(dragged, PP_SHOOT, nullptr, nullptr);
    EXPECT_THAT(dragged.getSpeed(), IsAt(400, 0)) << "a throw takes the finger's direction";

    grab("PP_FOLLOW");
    touch(Finger::End, 7, {202, 200});
    step(0, 2);
    EXPECT_THAT(heard(), ElementsAre("onTouchUp false")) << "one pixel is rest";
}

TEST_F(FingerDriven, AThrowGoesWhereTheFingerWentOnTheScreen) {
    ActionPoint& dragged = grab("PP_FOLLOW");
    touch(Finger::Move, 7, {300, 300});
    step(0, 2);
    // 100 pixels are 100 / 1024 of the width but 100 / 512 of the height, so y is twice x. The
    // throw has to convert back to pixels, or it would fly too steeply.
    EXPECT_NEAR(dragged.getSpeed().y, 2 * dragged.getSpeed().x, 1e-6) << "the scripts' speed is in fractions";
    manager->setActionPointComponent(dragged, PP_SHOOT, nullptr, nullptr);
    EXPECT_NEAR(dragged.getSpeed().y, dragged.getSpeed().x, 1e-3);
}

TEST_F(FingerDriven, AFingerThatLiftsWhileTheGameIsIdleLetsItsPointGo) {
    grab("PP_FOLLOW");
    touch(Finger::End, 7, {200, 200});
    devices->update();
    step(0, 4);
    EXPECT_THAT(heard(), ElementsAre("onTouchUp false"));
}

TEST_F(FingerDriven, StarsSucceedByTheirPullAndNeverByTheirRelease) {
    ActionPoint const& star = grab("PP_SHURIKEN_ATTACK");
    // A star follows the finger without halving. A pull of 102 pixels isn't enough, 103 is. The
    // release at (1000, 500) brings no second success and sends the star back to where it was
    // caught.
    touch(Finger::Move, 7, {302, 200});
    step(0, 2);
    EXPECT_THAT(star.getScreenPos(), IsAt(302, 200));
    EXPECT_THAT(heard(), IsEmpty());
    touch(Finger::Move, 7, {303, 200});
    step();
    touch(Finger::End, 7, {1000, 500});
    step(0, 3);
    EXPECT_THAT(heard(), ElementsAre("onShootSuccess", "onShootFailed"));
    EXPECT_THAT(star.getScreenPos(), IsAt(200, 200));
}

} // namespace
} // namespace ap
