/*
 * Drives the point manager from two sides: Lua snippets add, change and end points and set
 * handlers, while C++ feeds in fingers and time. A test usually sets up its points with run(),
 * lets frames pass with step(), and reads the outcome from heard(), the log or a point's getters.
 * Handles go null when their object dies, so much here is about what is still alive after a
 * removal, a clear or a restart. Handlers change the lists while the manager walks them, which
 * makes the order of events part of the result.
 */
#include "ArenaFixture.h"
#include "game/ap/PhysicParam.h"
#include "game/ap/sound/SoundDummy.h"
#include "game/target/Target.h"
#include "tests/support/game/GameRun.h"
#include "tests/support/memory/AllocationCounter.h"

#include <random>

namespace ap {
namespace {

using Points = ArenaFixture;

// Counter has data and a virtual destructor, so the SoundDummy part of CountingSound doesn't lie
// at the object's start. The handle must go null all the same when the owner is reset.
TEST(Components, KillTheirHandlesWhereverTheirBaseLies) {
    struct Counter {
        virtual ~Counter() = default;
        int count = 0;
    };
    struct CountingSound final : Counter, sound::SoundDummy {};

    ComponentPtr<CountingSound> component = makeComponent<CountingSound>();
    cstl::WeakPtr<CountingSound> const handle = component.get();
    component.reset();
    EXPECT_FALSE(handle);
}

TEST_F(Points, WaitForTheirGeneratorAndDieAtOnceBeforeIt) {
    run(R"(function waiting()
               local physics = ap.ShootPhysics.create(vec(1, 0), vec(100, 100), 40)
               return spawn(0, 0, {generator = ap.PG_WAIT, drawing = ap.PD_FLASH, physics = physics, inactive = true})
           end
           patient, hasty = waiting(), waiting())");
    step(1);
    // The first activate() only starts the generator's wait, so half a second passes without
    // movement. The second starts the flight: 40 pixels a second for 0.25 s lead from 100 to 110.
    run("assert(patient:getState() == ap.PS_INACTIVE) patient:activate() hasty:activate()");
    step(0.25f, 2);
    EXPECT_THAT(point("patient").getScreenPos(), IsAt(100, 100));
    run("patient:activate() hasty:deactivate()");
    step(0.25f);
    EXPECT_THAT(point("patient").getScreenPos(), IsAt(110, 100));
    // hasty was ended before its flight had begun, and its handle is null after the next step.
    // patient was already flying, so it stays for a while as PS_DEAD, without moving on.
    run("assert(hasty:id() == nil) patient:deactivate()");
    step(0.01f);
    EXPECT_EQ(point("patient").getState(), PS_DEAD) << "it is still disappearing";
    EXPECT_THAT(point("patient").getScreenPos(), IsAt(110, 100));
}

TEST_F(Points, WorkWithEverySlotEmpty) {
    // The codes 1 to 4 are refused with a message each, yet the point itself is made. Touching,
    // stepping and drawing it must cope with the gaps, and its getters answer zero.
    run("id = points:addPoint(1, nil, nil, 1, 2, 3, 4, nil) bare = points:getPoint(1, id) bare:activate()");
    EXPECT_EQ(log.count("unexpected point component type = "), 4u);
    touch(Finger::Begin, 1, {0, 0});
    step();
    draw();
    run(R"(assert(bare:getPos().x == 0 and bare:getDistance() == 0 and bare:getPhysicType() == 0 and not bare:getHit())
           for _, code in ipairs{ap.PP_FOLLOW, ap.PH_SHOOT_HIT} do become(bare, code) end
           points:setPointTrail(bare, ap.APT_RECT, nil, 1, nil))");
    step(0.1f, 3);
    draw();
    run("bare:deactivate()");
    step();
    run("assert(points:getPoint(1, id) == nil)");
}

TEST_F(Points, RefusedCallsAreLoggedAndChangeNothing) {
    run(R"(point = spawn(10, 10, {touch = ap.PTT_CUTTING})
           function add(list, physics) return points:addPoint(list, nil, nil, physics, ap.PTT_DUMMY, ap.PG_WAIT, ap.PH_DUMMY, nil) end)");
    // A call checks its own return value with assert() where that matters; the message is a
    // fragment to look for in the log. Codes appear there in decimal, so 0x70001 is 7 * 65536 + 1
    // = 458753.
    struct Case {
        char const* call;
        int level;
        char const* message;
    };
    Case const cases[] = {
        {"assert(add(3, ap.PP_FIXED) == -1)", ovs::MSG_ERROR, "no action point list 3"},
        {"assert(points:getPoint(0, point:id()) == nil)", ovs::MSG_ERROR, "no action point list 0"},
        {"assert(points:countPoints(-1, ap.PP_FIXED, ap.PS_ACTIVE) == 0)", ovs::MSG_ERROR, "list -1"},
        {"points:unregisterListener(9)", ovs::MSG_ERROR, "list 9"},
        {"assert(add(1, ap.PP_FOLLOW) == -1)", ovs::MSG_ERROR, "needs a source point"},
        {"assert(add(1, ap.PP_RADIAL) == -1)", ovs::MSG_ERROR, "needs a node"},
        {"become(point, ap.PP_RADIAL)", ovs::MSG_ERROR, "needs a node"},
        {"assert(not ap.GatherPhysic.create(vec(0, 0), nil, vec(0, 0), 1))", ovs::MSG_ERROR, "needs a node"},
        {"points:removePoint(2, point:id())", ovs::MSG_WARNING,
         "Trying to remove non-existing action point with id: "},
        {"become(point, ap.PP_GATHER)", ovs::MSG_REPORT, "unexpected point component type = 65547"},
        {"become(point, 0x70001)", ovs::MSG_REPORT, "type = 458753"},
        {"become(point, ap.PD_FLASH)", ovs::MSG_REPORT, "don't add drawing from set component"},
        {"become(point, ap.APT_DUMMY)", ovs::MSG_REPORT, "don't add trail from set component"},
        {"points:setPointPhysic(point, 5, nil, nil, nil)", ovs::MSG_ERROR, "type = 5"},
        {"points:setPointDrawing(point, 6, 'orb', nil, nil, nil, nil)", ovs::MSG_REPORT, "type = 6"},
        {"points:setPointTrail(point, ap.APT_ZTRAIL, nil, 1, nil)", ovs::MSG_REPORT, "type = 393219"},
        {"points:setComponentToActionPoint(point, ap.touch.SphereTouch.create(ap.PP_SHOOT, 1, nil))",
         ovs::MSG_ERROR, "type = 65541"},
        {"points:setComponentToActionPoint(point, spawn(0, 0, {list = 2}):getPhysics())", ovs::MSG_ERROR,
         "has an owner"},
    };
    ActionPoint const& subject = point("point");
    IPhysics const* const physics = subject.getPhysics();
    for (Case const& each : cases) {
        log.clear();
        run(each.call);
        EXPECT_TRUE(log.contains(each.level, each.message)) << each.call << '\n' << log.text();
    }
    // Setting the physics that the point already has changes nothing, unlike the last case above,
    // whose physics belongs to another point. The counts show that the point kept its touch and
    // that the failed add() calls left no waiting point behind.
    run("points:setComponentToActionPoint(point, point:getPhysics())");
    EXPECT_EQ(subject.getPhysics(), physics);
    EXPECT_EQ(manager->countPoints(1, PTT_CUTTING, PS_ACTIVE), 1);
    EXPECT_EQ(manager->countPoints(1, PG_WAIT, PS_INACTIVE), 0);
    EXPECT_FALSE(subject.getDrawing() || subject.getTrail());

    // The point itself and the 99 added here make 100, which fills the list; the next one is
    // refused.
    run("for _ = 2, 100 do assert(add(1, ap.PP_FIXED) >= 0) end assert(add(1, ap.PP_FIXED) == "
        "ap.INVALID_AP_ID)");
    EXPECT_TRUE(log.contains(ovs::MSG_WARNING, "is full"));

    // Four calls that need parameters leave four messages. The step afterwards shows that the
    // points made earlier can still be updated.
    manager->releasePhysicsParams();
    run(R"(assert(add(2, ap.PP_FIXED) == -1)
           become(point, ap.PTT_SPHERE)
           assert(not ap.ShurikenShootPhysics.create(vec(1, 0), vec(0, 0), 0))
           assert(not ap.drawing.ScaleFlashDrawing.create("orb", nil, nil, nil, nil)))");
    EXPECT_EQ(log.count("parameters are not set"), 4u);
    step();
}

TEST_F(Points, ParametersAreCopiedUntilAReload) {
    EXPECT_THAT(log.texts(), IsEmpty());
    run("tuning.shootSpeed = 5 tuning.appear = ('x'):rep(70)");
    // The reference is taken before the reload and read after it, so the reload has to write into
    // the same object. The text of 70 characters is cut to 63.
    PhysicParam const& params = *manager->getPhysicsParams();
    EXPECT_EQ(params.shootSpeed, 400);
    luax::CachedTableBase::reloadAll();
    EXPECT_EQ(params.shootSpeed, 5);
    EXPECT_EQ(params.appear.value.data(), std::string(63, 'x'));

    run("points:setPhysicsParams(luax.Table{})");
    EXPECT_EQ(log.count("Wrong value type"), 27u);
}

TEST_F(Points, DraggedOnesOfTheFirstListFuse) {
    // Dragged points come to rest at half their spawn position, hence 2 * x: a at 0, b at 127 and
    // the third at 255. Fusion thus spans 127 pixels but not the 128 between b and the third.
    // listener2 has the handler too, so its silence means that the second list doesn't fuse.
    run(R"(names = {}
           -- Without a finger, a dragged point stays halfway to the screen's corner.
           function drag(name, x, list)
               local point = spawn(2 * x, 0, {list = list})
               names[point:id()] = name
               become(point, ap.PP_FOLLOW)
           end
           drag("a", 0) drag("b", 127) drag("too far", 255) drag("other list", 0, 2) drag("its twin", 1, 2)
           spawn(0, 0)
           function listener:onFusion(first, second)
               note(names[first:id()] .. names[second:id()])
               if consumes then second:deactivate() end
           end
           listener2.onFusion = listener.onFusion)");
    step();
    EXPECT_THAT(heard(), ElementsAre("ab", "ba"));
    // The zone is measured in fractions of the screen: b lies at 127 / 1024 = 0.124, outside 0.1
    // but inside 0.2. With consumes set, b is ended in the first call, so the pair isn't told the
    // other way round.
    run("points:setPointsActiveZone(vec(0, 0), 0.1)");
    step();
    EXPECT_THAT(heard(), IsEmpty());
    run("points:setPointsActiveZone(vec(0, 0), 0.2) consumes = true");
    step();
    EXPECT_THAT(heard(), ElementsAre("ab"));
}

TEST_F(Points, TheFirstListenerHearsFingersEndBeforeOthersBegin) {
    listenFor({"onTrailStart", "onTrailEnd"});
    touch(Finger::Begin, 3, {1, 1});
    step(0, 2);
    // Finger 4 begins before 3 ends in the input, yet the end is told first. The end of 4 comes
    // after the listener has left.
    touch(Finger::Begin, 4, {1, 1});
    touch(Finger::End, 3, {1, 1});
    step(0, 2);
    run("points:unregisterListener(1)");
    touch(Finger::End, 4, {1, 1});
    step();
    EXPECT_THAT(heard(), ElementsAre("onTrailStart 3", "onTrailEnd 3", "onTrailStart 4"));
}

TEST_F(Points, EveryTrailThatStartsAlsoEnds) {
    listenFor({"onTrailStart", "onTrailEnd"});
    touch(Finger::Begin, 5, {1, 1});
    touch(Finger::End, 5, {1, 1});
    step(0, 2);
    EXPECT_THAT(heard(), ElementsAre("onTrailStart 5", "onTrailEnd 5")) << "a tap within one frame";

    touch(Finger::Begin, 6, {1, 1});
    step();
    touch(Finger::End, 6, {1, 1});
    devices->update();
    step(0, 2);
    EXPECT_THAT(heard(), ElementsAre("onTrailStart 6", "onTrailEnd 6")) << "lifted while the game is idle";
}

TEST_F(Points, TheWalkVisitsEachOnceWhateverHandlersDo) {
    // All five time out in the first step. 1 ends itself; 2 removes 1, itself and 3, so 3 loses
    // its turn, and adds 6, which has to wait for the next frame; 5 ends 4, which has had its
    // turn.
    run(R"(tune{fixedLifeTime = 0}
           all = {}
           for index = 1, 5 do all[index] = spawn(0, 0) all[index]:setPriority(index) end
           function listener:onFixedTimeout(point)
               local index = point:getPriority()
               note(index)
               if index == 1 then point:forceDelete() end
               if index == 2 then
                   for _, removed in ipairs{1, 2, 3} do points:removePoint(1, all[removed]:id()) end
                   spawn(0, 0):setPriority(6)
               end
               if index == 5 then all[4]:forceDelete() end
           end)");
    step();
    EXPECT_THAT(heard(), ElementsAre("1", "2", "4", "5"));
    run("assert(all[4]:getState() == ap.PS_DEAD, 'its turn had passed')");
    step();
    run("assert(all[4]:id() == nil and all[1]:getPriority() == 1, 'removed points stay valid')");
    manager->clear();
    // Each timeout puts a new point with no lifetime in the old one's place. If the walk took in
    // additions, it would go on from one to the next within this step.
    run(R"(assert(all[1]:id() == nil)
           function listener:onFixedTimeout(point) points:removePoint(1, point:id()) spawn(0, 0) end
           spawn(0, 0))");
    step();
    EXPECT_EQ(manager->countPoints(1, PP_FIXED, PS_ACTIVE), 1)
        << "and one that a handler adds waits for the next frame";
}

TEST_F(Points, RemovedOnesDoNotPileUp) {
    // Removed points are kept for the scripts' handles, but not without limit: of 101 the oldest
    // is gone and the second is still there.
    run(R"(removed = {}
           for index = 1, 101 do
               removed[index] = spawn(0, 0)
               points:removePoint(1, removed[index]:id())
           end)");
    step();
    run("assert(removed[1]:id() == nil and removed[2]:id())");
}

TEST_F(Points, ARestartDropsTheOldScriptsAndKeepsThePoints) {
    listenFor({"onFixedTimeout"});
    run(R"(tune{fixedLifeTime = 0}
           spawn(0, 0)
           spawn(0, 0, {physics = ap.ShootPhysicZ.create(vec(0, 0), vec(1, 1), 0, 1, 1, luax.Object(function() note("z") end))}))");
    cstl::WeakPtr<IPhysics> const loose = &get<IPhysics>("ap.LoosePhysics.create(vec(0, 0), 1, 1)");
    step();
    EXPECT_THAT(heard(), ElementsAre("onFixedTimeout", "z"));

    // The points outlive the restart, but not the functions they called: the fixed point finds the
    // new listener, while the callback that noted z stays silent. The loose physics belonged to no
    // point and goes with its script.
    lua.restart();
    EXPECT_FALSE(loose);
    EXPECT_FALSE(manager->getPhysicsParams());
    step();
    prepareScripts();
    run("function listener:onFixedTimeout() timedOut = true end");
    step();
    run("assert(timedOut)");
    EXPECT_THAT(heard(), IsEmpty());
}

TEST_F(Points, ASteadyFrameAllocatesNothing) {
    run(R"(function listener:onCaught() end
           function listener:onFusion() end
           for _, physics in ipairs{ap.PP_FIXED, ap.PP_SLIGHTLY_MOVING, ap.PP_TRAIL} do
               spawn(100, 100, {physics = physics, touch = ap.PTT_SPHERE, event = "onCaught", drawing = ap.PD_SCALE_FLASH})
               become(spawn(100, 100), ap.PP_FOLLOW)
           end)");
    // The handlers exist but are empty, so calls into Lua are measured while the scripts' own work
    // isn't. Three frames run first, so that buffers can grow before the counting starts.
    touch(Finger::Begin, 1, {100, 100});
    step(0.01f, 3);
    support::AllocationCounter const allocations;
    step(0.01f, 20);
    EXPECT_EQ(allocations.count(), 0u) << allocations.report();
}

TEST_F(Points, SurviveHandlersThatDoAnythingAtAnyTime) {
    lua.setGlobal("red", gfx::Color{1, 0, 0, 1});
    run(support::readSourceFile("tests/ap/scripts/Havoc.lua"));
    math::Matrix43 const transform = math::mIdentity;
    target::Target target;
    target.addArea(transform, math::vZero, 2, 0, "onHit");
    target.addArea(transform, {3, -4, 0}, 0, 8, "onWall");

    // The fixed seed makes the run repeatable. Type, id and x are drawn in statements of their
    // own, since the order in which function arguments are evaluated isn't fixed.
    std::mt19937 random(17);
    for (int frame = 0; frame < 400; ++frame) {
        auto const type = static_cast<Finger::Type>(random() % 3);
        uint32_t const id = random() % 4;
        auto const x = static_cast<float>(random() % width);
        touch(type, id, {x, static_cast<float>(random() % height)});
        run("refill()");
        step(0.05f);
        target.detectHit(nullptr);
        if (frame % 40 == 0) {
            draw();
        }
    }
    // Surviving proves little about a handler that wasn't called, so the run has to have reached
    // each of these events.
    for (char const* event :
         {"onCaught", "onFusion", "onFixedTimeout", "onLooseFinish", "onOutOfScreen", "onTouchUp",
          "onShootSuccess", "onShootFailed", "onHit", "onWall", "onArrival"}) {
        EXPECT_GT(lua.evaluate(std::string("counts.") + event).toFloat(), 0) << event;
    }
    manager->clear();
    run("for _, handle in ipairs(kept) do assert(isVoidPtrNull(toVoidPtr(handle))) end");
}

} // namespace
} // namespace ap
