/*
 * Checks the ribbons that moving points leave behind, by counting joints and vertices and by
 * measuring the drawn picture. A step adds joints at the point's place, and drawing drops the
 * expired ones and builds the vertices. For that reason the vertex counts are read after draw(),
 * and the order of step and draw matters. Widths are measured as the number of coloured pixels in
 * a column one pixel wide.
 */
#include "ArenaFixture.h"
#include "game/ap/trail/RibbonTrail.h"

namespace ap {
namespace {

using support::isNear;

constexpr support::Rgb red{255, 0, 0};
constexpr support::Rgb white{255, 255, 255};
constexpr support::Rgb black{0, 0, 0};

class Trails : public ArenaFixture {
protected:
    Trails() {
        lua.setGlobal("red", gfx::Color{1, 0, 0, 1});
        // A shot with a movie of 50 pixels that moves 25 in each step. Its joints are 25 wide on either side.
        run(R"(texture = "Textures/white.tex"
               Rect = ap.trail.DynamicRectTrail
               function comet(trail)
                   local point = spawn(0, 0, {physics = ap.ShootPhysics.create(vec(1, 0), vec(75, 256), 200), drawing = ap.PD_FLASH})
                   points:setComponentToActionPoint(point, trail)
                   return point
               end)");
    }

    // The cast is unchecked, so the point must carry a ribbon trail.
    static trail::RibbonTrail const& ribbonOf(ActionPoint const& point) {
        return static_cast<trail::RibbonTrail const&>(*point.getTrail());
    }

    static int heightAt(support::Picture const& picture, int x) {
        return height - picture.count(black, {x, 0, 1, height});
    }
};

TEST_F(Trails, ARibbonAnchorsEveryOtherJointAndFadesAtItsTail) {
    ActionPoint& comet = point("comet(Rect.create(1, texture, red, 10))");
    trail::RibbonTrail const& ribbon = ribbonOf(comet);
    step(0.05f, 2);
    draw();
    EXPECT_EQ(ribbon.getVertexCount(), 0u) << "10 pixels are less than the spacing";

    step(0.125f, 10);
    support::Picture const picture = draw();
    // The joints run from 345 down to 95 in steps of 25, and one more lies at 85.
    EXPECT_EQ(ribbon.getVertexCount(), 2 * 6u) << "joints 0, 1, 3, 5, 7 and 9";
    EXPECT_EQ(picture.count(red, {200, 0, 1, height}), 50);
    // The ribbon fades out between its last two anchors, joint 7 at 345 - 175 = 170 and joint 9 at
    // 120. Halfway, at 145, half of the red is left, and at 118 the ribbon has ended.
    EXPECT_THAT(picture.at(145, 256), isNear({128, 0, 0}));
    EXPECT_EQ(heightAt(picture, 118), 0);

    comet.deactivate();
    EXPECT_EQ(heightAt(draw(), 200), 0);
}

TEST_F(Trails, DrawingDropsExpiredJoints) {
    run("lasting, instant = comet(Rect.create(1, texture, red, 0.5)), comet(Rect.create(1, texture, red, "
        "0))");
    step(0.125f, 12);
    // Steps alone drop nothing here: 12 joints are held, though a life of 0.5 covers 4 steps.
    // Drawing cuts them to 5, and even a life of 0 leaves 3.
    EXPECT_EQ(ribbonOf(point("lasting")).getJointCount(), 12u);
    draw();
    EXPECT_EQ(ribbonOf(point("lasting")).getJointCount(), 5u);
    EXPECT_EQ(ribbonOf(point("lasting")).getVertexCount(), 2 * 3u) << "joints 0, 1 and the expired 5";
    EXPECT_EQ(ribbonOf(point("instant")).getJointCount(), 3u);
}

TEST_F(Trails, APointThatStandsStillKeepsNoOldJoints) {
    run("still = spawn(99, 99, {drawing = ap.PD_FLASH}) "
        "points:setComponentToActionPoint(still, Rect.create(1, texture, red, 0.5))");
    step(0.125f, 100);
    draw();
    // In steps of 0.125, that is 4 + 8 joints and the newest one, instead of 100.
    EXPECT_EQ(ribbonOf(point("still")).getJointCount(), 13u) << "half a second's, and another second's";
}

TEST_F(Trails, AnOverlongRibbonIsCutAndStillExpires) {
    ActionPoint const& comet = point("comet(Rect.create(0.01, texture, red, 3.001))");
    step(0.005f, 800);
    draw();
    // Every other one of 601 joints would need about 600 vertices, so the ribbon is cut short at
    // 426. The joints still follow the life: 3.001 / 0.005 gives 600 whole steps, plus the newest.
    EXPECT_EQ(ribbonOf(comet).getVertexCount(), 426u);
    EXPECT_EQ(ribbonOf(comet).getJointCount(), 601u);
}

TEST_F(Trails, ScriptsChangeThemAndBadColoursAndTexturesDoNoHarm) {
    lua.setGlobal("glaring", gfx::Color{-1, 0.5, 7, 2});
    run(R"(shot = comet(Rect.create(1, "Textures/absent.tex", red, 0.1))
           Rect.changeColor(shot:getTrail(), glaring)
           Rect.changeScale(shot:getTrail(), 0.4)
           Rect.changeLifeTime(shot:getTrail(), 10))");
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "Failed to load texture from file Textures/absent.tex"));
    step(0.125f, 12);
    // The colour is clamped to 0..1 in each channel, and 0.4 * 50 gives the height of 20. The
    // ribbon passed x = 200 0.875 seconds ago, so it is visible there thanks to the new life of
    // 10, not the first one of 0.1.
    EXPECT_EQ(draw().count({0, 128, 255}, {200, 0, 1, height}), 20);
}

TEST_F(Trails, TexturesStayLoadedUntilTheManagerIsCleared) {
    run("shot = spawn(0, 0) points:setPointTrail(shot, ap.APT_RECT, texture, 1, red) shot:forceDelete()");
    step();
    // The point is gone by now, so it is the manager that keeps the texture.
    EXPECT_TRUE(TextureRef("Textures/white.tex").isLoaded());
    manager->clear();
    EXPECT_FALSE(TextureRef("Textures/white.tex").isLoaded());
}

TEST_F(Trails, ADepthTrailLiesWhereItsPointWasAndNarrowsWithDepth) {
    run(R"(flat = comet(ap.trail.ZTrail.create(40, texture, red, 1, 4, 10))
           deep = spawn(0, 0, {physics = ap.ShootPhysicZ.create(vec(100, 256), vec(900, 256), 1, 1, 1, nil)})
           points:setComponentToActionPoint(deep, ap.drawing.ScaleFlashDrawing.createZ("orb", 0, "in", "out", nil, nil, 1, 21))
           points:setComponentToActionPoint(deep, ap.trail.ZTrail.create(40, texture, red, 1, 4, 10))
           Rect.changeScale(deep:getTrail(), 1))");
    // A step without time puts a joint at the start, x = 100. Without it the ribbon would begin at
    // 200, and the column at 130 would be empty.
    step(0);
    step(0.125f, 8);
    support::Picture const picture = draw();
    EXPECT_EQ(ribbonOf(point("flat")).getJointCount(), 0u);
    EXPECT_EQ(ribbonOf(point("deep")).getVertexCount(), 2 * 6u) << "joints 0, 1, 2, 4, 6 and 8";
    // Halfway the depth is 11, so the factor is 2.5: half of the width is left, and is divided by the factor.
    EXPECT_NEAR(picture.count(red, {500, 0, 1, height}), 2 * 20 / 2.5, 2);
    EXPECT_NEAR(picture.centerOf(red, {500, 0, 1, height})->y, 256, 1);
    EXPECT_GT(picture.count(red, {130, 0, 1, height}), 60);
    EXPECT_LT(picture.count(red, {880, 0, 1, height}), 2);
}

TEST_F(Trails, TestObjectsDrawOnTheRenderEventWhileTheyLive) {
    run(R"(flat, deep = ap.trail.TrailTest.new(2, texture), ap.trail.ZTrailTest.new_local(30, texture)
           for x = 100, 900, 100 do
               flat:addPoint(vec(x, 100))
               deep:addPoint(vec(x, 456), 2, 1)
           end)");
    support::Picture const picture = draw();
    EXPECT_EQ(picture.count(red, {400, 90, 1, 20}), 20);
    // The points were added at y = 456, but depth draws them towards the centre, around 356.
    EXPECT_EQ(picture.count(white, {512, 346, 1, 20}), 20);
    EXPECT_EQ(heightAt(picture, 512), 40);

    // A second delete() does no harm. The object from new_local belongs to Lua, so its 20 pixels
    // stay until the collector takes it.
    run("flat:delete() flat:delete() deep:delete()");
    EXPECT_EQ(heightAt(draw(), 512), 20);
    run("deep = nil collectgarbage()");
    EXPECT_EQ(heightAt(draw(), 512), 0);
}

} // namespace
} // namespace ap
