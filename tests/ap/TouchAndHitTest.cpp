/*
 * Tests which strokes a point catches on a screen of 1024 by 512 pixels, and which shots strike a
 * target's areas. The tests spawn points by script. The touch half then feeds strokes straight to
 * a touch component, or queues finger events and steps the arena. The hit half adds circles and
 * lines to one target and calls detectHit(), which runs the script handler named by the area. What
 * the handlers note is compared with the expected calls.
 */
#include "ArenaFixture.h"
#include "game/target/Target.h"

namespace ap {
namespace {

class Touching : public ArenaFixture {
protected:
    /// Whether the point's touch component takes a stroke between two pixels.
    static bool catches(ActionPoint& point, math::Vector2 const& from, math::Vector2 const& to) {
        TouchRecord record{};
        record.down = 1;
        // The record takes fractions of the screen: (512, 256) becomes (0.5, 0.5).
        record.prevX = from.x / width;
        record.prevY = from.y / height;
        record.x = to.x / width;
        record.y = to.y / height;
        int32_t const before = point.getTouch()->getLastUpdateCount();
        point.touchTest(record);
        return point.getTouch()->getLastUpdateCount() != before;
    }
};

TEST_F(Touching, EachKindHasItsOwnReach) {
    run(R"(sphere = spawn(256, 256, {touch = ap.PTT_SPHERE})
           wide = spawn(256, 256, {touch = ap.PTT_SPHERE_ERROR})
           cut = spawn(256, 256, {touch = ap.PTT_CUTTING})
           wideCut = spawn(256, 256, {touch = ap.PTT_CUTTING_ERROR})
           tune{pointScale = 0.75}
           scaled = spawn(256, 256, {touch = ap.PTT_SPHERE, drawing = ap.PD_SCALE_FLASH})
           comet = spawn(0, 0, {physics = ap.ShootPhysicZ.create(vec(0, 256), vec(256, 256), 0, 1, 1, nil)})
           points:setComponentToActionPoint(comet, ap.touch.SphereTouchTail.create(ap.PTT_SPHERE, 20, nil)))");
    // A sphere looks at the stroke's end: from the centre to 20 pixels away is caught, to 21 is
    // not. The cutting kinds take the whole segment: (-99, 39) to (99, 39) has both ends out of
    // reach but passes through, while (41, 0) to (99, 0) stays beyond the reach of 40. The comet
    // flies right, so it reaches 27.5 pixels to the left but less than 11 to the right.
    struct Case {
        char const* point;
        math::Vector2 from, to;
        bool isCaught;
    };
    // Relative to the point.
    Case const cases[] = {
        {"sphere", {0, 0}, {20, 0}, true},    {"sphere", {0, 0}, {0, 21}, false},
        {"wide", {0, 0}, {-50, 0}, true},     {"wide", {0, 0}, {-51, 0}, false},
        {"scaled", {0, 0}, {30, 0}, true},    {"scaled", {0, 0}, {31, 0}, false},
        {"cut", {90, 0}, {40, 0}, true},      {"cut", {0, 40}, {0, 90}, true},
        {"cut", {-99, 39}, {99, 39}, true},   {"cut", {-99, 41}, {99, 41}, false},
        {"cut", {41, 0}, {99, 0}, false},     {"wideCut", {-199, 99}, {199, 99}, true},
        {"comet", {0, 0}, {-17, 4.8f}, true}, {"comet", {0, 0}, {-17, 5.1f}, false},
        {"comet", {0, 0}, {-27.5f, 0}, true}, {"comet", {0, 0}, {-28, 0}, false},
        {"comet", {0, 0}, {11, 0}, false},
    };
    math::Vector2 const centre(256, 256);
    for (Case const& each : cases) {
        EXPECT_EQ(catches(point(each.point), centre + each.from, centre + each.to), each.isCaught)
            << each.point << " to " << each.to.x << ", " << each.to.y;
    }
}

TEST_F(Touching, ATailTrailsItsPointWhateverMovesThat) {
    run(R"(function comet(physics)
               local point = spawn(0, 0, {physics = physics})
               points:setComponentToActionPoint(point, ap.touch.SphereTouchTail.create(ap.PTT_SPHERE, 20, nil))
               return point
           end
           shot = comet(ap.ShootPhysics.create(vec(1, 0), vec(100, 256), 400))
           crossing = comet(ap.TrailPhysics.createByPos(vec(0, 256), 400, 0, 0, 0)))");
    for (int frame = 0; frame < 4; ++frame) {
        step();
        for (char const* const name : {"shot", "crossing"}) {
            // Each step moves the point, so its position is read anew. Both comets fly right,
            // which puts the tail on the left.
            math::Vector2 const centre = point(name).getScreenPos();
            EXPECT_TRUE(catches(point(name), centre, centre - math::Vector2(17, 0))) << name << frame;
            EXPECT_FALSE(catches(point(name), centre, centre + math::Vector2(17, 0))) << name << frame;
        }
    }
}

TEST_F(Touching, AMovieThatFliesInDepthHasItsReachBeforeItIsDrawn) {
    run(R"(bolt = spawn(0, 0, {touch = ap.PTT_SPHERE, physics = ap.ShootPhysicZ.create(vec(256, 256), vec(512, 256), 1, 4, 1, nil)})
           points:setComponentToActionPoint(bolt, ap.drawing.ScaleFlashDrawing.createZ("orb", 1, "in", "out", nil, nil, 4, 1)))");
    // No draw() comes before this, yet the reach is already narrowed by depth: 9 pixels are caught
    // and 11 are not, where a plain sphere has 20.
    EXPECT_TRUE(catches(point("bolt"), {256, 256}, {265, 256}));
    EXPECT_FALSE(catches(point("bolt"), {256, 256}, {267, 256}));
}

TEST_F(Touching, ACaughtFingerIsFollowedOnlyOnceItIsHandedOver) {
    listenFor({"onCaught"});
    run("target = spawn(256, 256, {touch = ap.PTT_SPHERE, event = 'on' .. 'Caught'}) collectgarbage()");
    ActionPoint const& caught = point("target");
    touch(Finger::Begin, 7, {260, 256});
    step(0, 2);
    EXPECT_THAT(heard(), ElementsAre("onCaught 7", "onCaught 7"));
    touch(Finger::Move, 7, {512, 256});
    step();
    EXPECT_EQ(caught.getTouch()->getLastUpdateCount(), 2);

    run("become(target, ap.PTT_DUMMY)");
    // Finger 8 lands on the point but is ignored, because the point now follows finger 7. The
    // count grows from 2 to 3 although two steps run: the finger's end is taken once, and its move
    // to (512, 256) becomes the previous touch.
    touch(Finger::Begin, 8, {256, 256});
    touch(Finger::End, 7, {768, 128});
    step(0, 2);
    ITouch const& follower = *caught.getTouch();
    EXPECT_FALSE(follower.canHit());
    EXPECT_TRUE(follower.isTouchUp());
    EXPECT_EQ(follower.getLastUpdateCount(), 3);
    EXPECT_EQ(follower.getPrevTouch(), math::Vector2(0.5, 0.5));
    EXPECT_EQ(follower.getCurTouch(), math::Vector2(0.75, 0.25));
    EXPECT_THAT(heard(), IsEmpty());
}

TEST_F(Touching, TheZoneShieldsAllButDraggedPoints) {
    run(R"(function listener:onCaught(point) note(names[point:id()]) end
           names = {}
           for name, x in pairs{inside = 512, outside = 520, dragged = 520} do
               local point = spawn(x, 256, {touch = ap.PTT_SPHERE, event = "onCaught"})
               names[point:id()] = name
               -- Without a finger, it stays halfway to the screen's corner.
               if name == "dragged" then become(point, ap.PP_FOLLOW) end
           end
           points:setPointsActiveZone(vec(0.5, 0.5), 0))");
    // Finger 1 is within 20 pixels of the points at 512 and 520, but the second is outside the
    // zone around (512, 256) and hears nothing. Finger 2 lies on the dragged point at (260, 128),
    // which the zone doesn't shield.
    touch(Finger::Begin, 1, {515, 256});
    touch(Finger::Begin, 2, {260, 128});
    step();
    EXPECT_THAT(heard(), ElementsAre("inside", "dragged"));
    run("points:setPointsActiveZone(vec(0, 0), -1)");
    touch(Finger::End, 2, {0, 500});
    step();
    // With -1 nothing is shielded, and finger 1, still down, reaches both points. Their order
    // depends on pairs(), which promises none.
    EXPECT_THAT(heard(), testing::UnorderedElementsAre("inside", "outside"));
}

class Hitting : public ArenaFixture {
protected:
    /// A unit is a pixel, the origin is the screen's centre, and y points down.
    static constexpr float unit = 10 * 0.41421356f / 256;

    Hitting() {
        listenFor({"onHit"});
        // Adding 0.0001 keeps a tiny negative x from being printed as "-0.000".
        run(R"(function listener:onWall(point, direction) note(("%.3f %.3f"):format(direction.x + 0.0001, direction.y)) end
               function shoot(x, y, towardsX, towardsY)
                   local physics = ap.ShootPhysics.create(vec(towardsX, towardsY), vec(x, y), 100)
                   return spawn(0, 0, {physics = physics, hit = ap.PH_SHOOT_HIT, drawing = ap.PD_FLASH})
               end)");
    }

    math::Matrix43 const upright{{{-unit, 0, 0}, {0, -unit, 0}, math::vUnitZ, math::vZero}};
    /// Its y axis points right.
    math::Matrix43 const sideways{{{0, -unit, 0}, {-unit, 0, 0}, math::vUnitZ, math::vZero}};
    std::unique_ptr<target::Target> target = std::make_unique<target::Target>();
};

// The movie is 50 pixels high, so a shot's radius is 20.

TEST_F(Hitting, AnActiveShotStrikesACircleOnce) {
    target->addArea(upright, math::vZero, 10, -1, "onHit");
    // Circle and shot meet at 10 + 20 = 30 pixels between their centres, so 30.1 is a miss. The
    // second shot is inactive, and the last point was given no shooting hit.
    run("shoot(512 + 30.1, 256, 0, 0) shoot(512, 256, 0, 0):deactivate() spawn(512, 256, {drawing = "
        "ap.PD_FLASH})");
    target->detectHit(nullptr);
    EXPECT_THAT(heard(), IsEmpty());

    run("shoot(512, 256 + 29.9, 0, 0)");
    // The shot is 29.9 pixels from the first circle and 9.9 from this one. Though it touches both,
    // it is reported once, and the second call finds it spent.
    target->addArea(upright, {0, 20, 0}, 10, 0, "onHit");
    target->detectHit(nullptr);
    target->detectHit(nullptr);
    EXPECT_THAT(heard(), ElementsAre("onHit"));
}

TEST_F(Hitting, ALineReflectsTheShot) {
    // This line starts 100 pixels left of the centre and runs 200 to the right, from x = 412 to
    // 612 at y = 256. The shots 19 and 6 pixels away bounce with y negated. The one 21 away is too
    // far, and the one at 640 is 28 pixels past the end.
    target->addArea(sideways, {0, -100, 0}, 500, 200, "onWall");
    run("shoot(512, 256 - 21, 0, 1) shoot(512, 256 - 19, 0, 1) shoot(600, 250, 1, 1) shoot(640, 256, 1, 1)");
    target->detectHit(nullptr);
    EXPECT_THAT(heard(), ElementsAre("0.000 -1.000", "0.707 -0.707"));
}

TEST_F(Hitting, WillHitLooksAheadForCirclesOnly) {
    // Lies 100 pixels above the centre, across the way of the shot that flies up from (100, 256).
    target->addArea(sideways, {-100, -500, 0}, 10, 1000, "onWall");
    target->addArea(upright, math::vZero, 10, 0, nullptr);
    lua.setGlobal("goal", target.get());
    // The circle's radius is 10: a shot that flies right at y = 265 passes 9 pixels from its
    // centre and will hit, one at 267 passes 11 away and won't.
    run(R"(local function willHit(...) return shoot(...):getHit():willHit(goal) end
           assert(willHit(100, 265, 1, 0))
           assert(not willHit(100, 267, 1, 0), "the shot's own radius doesn't count")
           assert(not willHit(100, 256, -1, 0))
           assert(not willHit(100, 256, 0, -1), "nor does the line")
           assert(not spawn(512, 256):getHit():willHit(goal))
           inside = shoot(515, 256, 1, 0)
           assert(inside:getHit():willHit(goal)))");
    target->detectHit(nullptr);
    run("assert(not inside:getHit():willHit(goal), 'an area without a name spends the shot too')");
}

TEST_F(Hitting, HandlersMayRemovePointsReplaceTheHitAndDestroyTheTarget) {
    static std::unique_ptr<target::Target>* doomed;
    // Assigned apart from the declaration, because a static's initializer runs once, while a
    // repeated test has a new fixture.
    doomed = &target;
    lua::bind::Namespace(lua.state()).function("destroyTarget", [] { doomed->reset(); });
    target->addArea(upright, math::vZero, 10, 0, "onHit");
    // Five shots lie on the circle. The handler of shot 0 removes 0 and 1, so 1 isn't reported,
    // and that of shot 3 destroys the target, so 4 isn't either. After a handler returns,
    // detectHit() can rely neither on the points it found before nor on the target itself.
    run(R"(first = shoot(512, 256, 0, 0):id()
           for _ = 1, 4 do shoot(512, 256, 0, 0) end
           function listener:onHit(point)
               note(point:id() - first)
               become(point, ap.PH_SHOOT_HIT)
               points:removePoint(1, point:id())
               if point:id() == first then points:removePoint(1, first + 1) end
               if point:id() == first + 3 then destroyTarget() end
           end)");
    target->detectHit(nullptr);
    EXPECT_THAT(heard(), ElementsAre("0", "2", "3"));
}

} // namespace
} // namespace ap
