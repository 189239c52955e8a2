/*
 * Checks which finger strokes hit circular areas attached to a scene node, mostly through the Lua
 * bindings. The fixture sets up a camera with a simple scale from world units to pixels, and
 * strokes are given in pixels. A test adds areas from Lua, queues strokes, advances the touch
 * screen once and then asks for the ids of the fingers that hit. The areas are tied to the node,
 * so moving or destroying it changes later answers.
 */
#include "game/target/Target.h"
#include "game/cam/GameCamera.h"
#include "game/luabind/LuaBindings.h"
#include "gfx/SceneNode.h"
#include "tests/support/gl/GlScreen.h"
#include "tests/support/input/TouchScreen.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/lua_host/LuaHost.h"

#include <gmock/gmock.h>

namespace {

/// A unit of the world is 10 pixels of a screen of 200 by 100, with the origin in its middle.
class Targets : public testing::Test {
protected:
    Targets() {
        camera->getCamera()->lookAt({0, 0, 1}, math::vZero, math::vUnitY);
        // A world x of 10 becomes 1 in clip space, half the 200 pixels, and a y of 5 likewise,
        // half of 100. Vectors are rows here, so the last column makes w the distance from the
        // camera, which is 1 at z = 0 and leaves the scale alone. The point (2, 1) lands on pixel
        // (120, 40).
        camera->getCamera()->setCustomProjection(
            math::Matrix44{{{0.1f, 0, 0, 0}, {0, 0.2f, 0, 0}, {0, 0, -1, -1}, {0, 0, 0, 0}}});
        lua.setGlobal("node", node.get());
        EXPECT_TRUE(lua.run(R"(
            areas = target.Target:new()
            function vector(x, y)
                local made = math.Vector3:new_local()
                made.x, made.y = x, y
                return made
            end
            function hits()
                local ids = {}
                areas:detectHit(luax.Object(function(id) ids[#ids + 1] = id end))
                return table.concat(ids, " ")
            end)"));
    }

    // Takes pixels and passes on fractions of the screen. Press and move are both queued before
    // the next update, so one frame holds the whole stroke.
    void stroke(uint32_t id, math::Vector2 const& from, math::Vector2 const& to) {
        fingers.press(id, from.x / 200, from.y / 100);
        fingers.move(id, to.x / 200, to.y / 100);
    }

    std::string hits() { return lua.evaluate("hits()").toString().data(); }

    support::GlScreen screen{200, 100};
    cstl::ScopedSingleton<cam::GameCamera> camera;
    support::TouchScreen fingers;
    // Held by pointer so that a test can destroy the node while areas still refer to it.
    std::unique_ptr<gfx::SceneNode> node = std::make_unique<gfx::SceneNode>();
    support::LuaHost lua{registerLuaBindings};
};

TEST_F(Targets, ReportEachStrokeThatMeetsACircleOnce) {
    ASSERT_TRUE(lua.run(R"(
        areas:addArea(node, vector(-5, 0), 1, 0, "left")
        areas:addArea(node, vector(5, 0), 1, 0, nil)
        areas:addArea(node, vector(0, 3), 1, 1, "line"))"));
    // The left circle has its centre at (50, 50) and a radius of 10 pixels, so a touch 9 away hits
    // and one 11 away misses. Stroke 3 crosses both circles but is listed once. Stroke 4 runs
    // through the centre of the third area, whose fourth argument is 1, and is not reported.
    stroke(1, {50, 59}, {50, 59});
    stroke(2, {50, 61}, {50, 61});
    stroke(3, {0, 50}, {200, 50});
    stroke(4, {100, 0}, {100, 100});
    stroke(5, {150, 100}, {150, 55});
    fingers.update();
    EXPECT_EQ(hits(), "1 3 5");

    // Twice as tall, and so twice the radius.
    node->setLocalMatrix({{math::vUnitX, math::vUnitY * 2, math::vUnitZ, math::vZero}});
    node->updateWorldMatrix();
    // The touches have not been advanced, so the same strokes are tested against the new matrix:
    // 11 pixels is now within a radius of 20.
    EXPECT_EQ(hits(), "1 2 3 5");

    node.reset();
    EXPECT_EQ(hits(), "");
    EXPECT_TRUE(lua.run("assert(areas:getAreaCenter(0) == nil)"));
}

TEST_F(Targets, KeepTheirMatricesAndRefuseWhatIsNoArea) {
    // Areas from the loop have their centre at x = 120, so the 100 at index 0 belongs to one
    // accepted before it. Index 100 is empty all the same, so the list ends at 100 areas. The
    // vectors are garbage by the time the centres are read, and the areas must not depend on them.
    EXPECT_TRUE(lua.run(R"(
        areas:addArea(nil, vector(0, 0), 1, 0, nil)
        areas:addArea(node, nil, 1, 0, nil)
        areas:addArea(math.Matrix43:new_local(), math.Vector4:new_local(), 1, 0, nil)
        for _ = 1, 100 do
            areas:addArea(node, vector(2, 1), 1, 0, nil)
        end
        collectgarbage()
        assert(areas:getAreaCenter(0).x == 100)
        local centre = areas:getAreaCenter(99)
        assert(math.abs(centre.x - 120) < 0.01 and math.abs(centre.y - 40) < 0.01)
        assert(areas:getAreaCenter(100) == nil and areas:getAreaCenter(-1) == nil)
        areas:clearAll()
        assert(areas:getAreaCenter(0) == nil))"));
}

TEST_F(Targets, TestTheActionPointsWhateverTheCallbackIs) {
    static std::vector<std::string> texts;
    // The plus turns the lambda into a plain function pointer, which can be passed again to
    // disconnect. Such a lambda cannot capture, hence the static list.
    auto const noteText = +[](target::Target* areas) { texts.push_back(areas->getAreas()[0].text.c_str()); };
    target::Target::hitTestEvent().connect(noteText);
    support::LogCapture log;
    stroke(1, {100, 50}, {100, 50});
    stroke(2, {100, 50}, {100, 50});
    fingers.update();
    // The text is built at run time and then left to the collector, so the area needs its own
    // copy. Two fingers hit, but the callback deletes the areas in its first call and must not be
    // called for the second.
    EXPECT_TRUE(lua.run(R"(
        areas:addArea(node, vector(0, 0), 1, 0, "on" .. string.upper("hit"))
        collectgarbage()
        areas:detectHit()
        areas:detectHit(nil)
        areas:detectHit(luax.Object(5))
        local calls = 0
        areas:detectHit(luax.Object(function()
            calls = calls + 1
            areas:delete()
        end))
        assert(calls == 1))"));
    // One event for each of the four detectHit calls, not for each finger. Only the number 5 draws
    // the warning; a missing or nil callback does not.
    EXPECT_EQ(texts, std::vector<std::string>(4, "onHIT"));
    EXPECT_EQ(log.count("Not a function passed tp detectHit"), 1u);
    target::Target::hitTestEvent().disconnect(noteText);
}

} // namespace
