/*
 * Spawns points from Lua, gives them drawings and judges the result by counting pixels and reading
 * sizes. The "orb" movie is a green block of 100 by 50 pixels at scale 1, so position and scale
 * follow from where green appears and how much of it there is. Time moves only through step, and a
 * deactivated point stays until its drawing has finished disappearing. Errors raised in handlers
 * are caught by the base fixture when a test ends.
 */
#include "ArenaFixture.h"
#include "asset/AssetManager.h"
#include "tools/builder/DataFile.h"
#include "tools/builder/asset/AssetBuilder.h"

namespace ap {
namespace {

constexpr support::Rgb green{0, 255, 0};
constexpr support::Rgb black{0, 0, 0};

class Drawings : public ArenaFixture {
protected:
    /// The frames that the sub-movies show, for an orb of scale 1 at (150, 125).
    std::array<int, 5> frames() const {
        // At scale 1 the orb covers x 100 to 200 and y 100 to 150, in cells of 10 by 10. Each
        // sub-movie has its own row and marks its frame with a black cell: frame 3 of row 2 is
        // probed at (135, 125). A row with no mark gives 0.
        support::Picture const picture = draw();
        std::array<int, 5> shown{};
        for (int row = 0; row < 5; ++row) {
            for (int frame = 1; frame < 5; ++frame) {
                shown[row] += picture.at(105 + 10 * frame, 105 + 10 * row) == black ? frame : 0;
            }
        }
        return shown;
    }

    int greenPixels() const { return draw().count(green, {0, 0, width, height}); }
};

TEST_F(Drawings, AMovieIsCentredOnItsPointAtItsScale) {
    run("tune{pointScale = 2} orb = spawn(512, 256, {drawing = ap.PD_FLASH, inactive = true})");
    EXPECT_EQ(greenPixels(), 0);
    run("orb:activate()");
    // Twice 100 by 50, centred on (512, 256), starts at (412, 206). The total below then shows
    // that no green lies outside this rectangle.
    EXPECT_EQ(draw().count(green, {412, 206, 200, 100}), 200 * 100);
    EXPECT_EQ(greenPixels(), 200 * 100);
    EXPECT_EQ(point("orb").getDrawingSize(), 100);
    EXPECT_EQ(stage.draw().count(green, {0, 0, width, height}), 0) << "the movie manager leaves it out";
}

TEST_F(Drawings, SubMoviesPlayThroughAPointsLife) {
    // The names are joined at run time and garbage is collected at once, so the drawing must not
    // depend on Lua keeping those strings alive.
    run(R"(orb = spawn(150, 125)
           points:setPointDrawing(orb, ap.PD_FLASH, "orb", "i" .. "n", "-o" .. "ut", "-once", "loop")
           collectgarbage())");
    EXPECT_THAT(frames(), ElementsAre(0, 0, 4, 1, 0));
    step(0);
    step(0.105f, 2);
    // A step of 0.105 goes just past one frame. In two steps "in" gets from 1 to 3, "loop" from 1
    // to 3, and "-once", which the minus plays backwards, from 4 to 2.
    EXPECT_THAT(frames(), ElementsAre(3, 0, 2, 3, 0));
    step(0.105f, 3);
    // Three more steps wrap "loop" through 4 and 1 to 2, while "in" holds its last frame, 4, and
    // "-once" stops at 1.
    EXPECT_THAT(frames(), ElementsAre(4, 0, 1, 2, 0));

    run("orb:deactivate()");
    step(0.105f);
    EXPECT_THAT(frames(), ElementsAre(0, 3, 0, 0, 3));
    step(0.105f, 3);
    run("assert(orb:id() == nil)");
}

TEST_F(Drawings, TheWayToDisappearCanChange) {
    run(R"(orb = spawn(150, 125, {drawing = ap.PD_FLASH})
           ap.drawing.FlashDrawing.changeDissapearAnimation(orb:getDrawing(), "once")
           orb:deactivate()
           local test = ap.trail.TrailTest.new_local(1, "Textures/white.tex")
           ap.drawing.FlashDrawing.changeDissapearAnimation(ap.ActionPoint.getDrawing(test), "no movie at all"))");
    step(0.105f);
    EXPECT_THAT(frames(), ElementsAre(0, 0, 2, 0, 0));
}

TEST_F(Drawings, ANewMovieTakesOverTheDisappearing) {
    // The drawing is replaced after the point has begun to disappear. The new one must play its
    // own "out" to the end, or the point would never go.
    run(R"(orb = spawn(150, 125, {drawing = ap.PD_FLASH})
           orb:deactivate()
           points:setPointDrawing(orb, ap.PD_FLASH, "orb", "in", "out", nil, nil))");
    step(0.105f, 5);
    run("assert(orb:id() == nil)");
}

TEST_F(Drawings, AMissingMovieDrawsNothingAndFinishesAtOnce) {
    run("ghost = spawn(150, 125) points:setPointDrawing(ghost, ap.PD_SCALE_FLASH, 'absent', 'a', 'b', 'c', "
        "'d')");
    run("points:setPointDrawing(spawn(0, 0), ap.PD_FLASH, nil, nil, nil, nil, nil)");
    step();
    EXPECT_EQ(greenPixels(), 0);
    EXPECT_EQ(point("ghost").getDrawingSize(), 0);
    // With no movie to play there is nothing to wait for, so the point is gone without another
    // step.
    run("ghost:deactivate()");
    EXPECT_TRUE(point("ghost").isGone());
}

TEST_F(Drawings, AScalingMovieShrinksWithDepthAndRicochetsWithoutAJump) {
    run(R"(function fly(from, to) return ap.ShootPhysicZ.create(vec(from, 256), vec(to, 256), 1, 1, 1, nil) end
           Scaling = ap.drawing.ScaleFlashDrawing
           orb = spawn(0, 0, {physics = fly(100, 900)})
           points:setComponentToActionPoint(orb, Scaling.createZ("orb", 4, "in", "out", nil, nil, 2, 6)))");
    // The depth runs from 2 to 6, so after half the flight it is 4 and the scale is 4 * 2 / 4 = 2.
    step(0.5f);
    // Halfway it is at depth 4, twice as far as at the start. The mark of "in" hides 10 by 10 of its pixels.
    EXPECT_EQ(greenPixels(), 200 * 100 - 20 * 20);
    EXPECT_NEAR(point("orb").getDrawingSize(), 100, 0.1);

    // Each ricochet takes over depth 4 and size 100 and adds its own change of depth. At the end
    // -3 gives depth 1 and size 100 * 4 / 1 = 400, and 4 gives depth 8 and size 50.
    run(R"(nearing, leaving = spawn(0, 0, {physics = fly(500, 100)}), spawn(0, 0, {physics = fly(500, 100)})
           points:setComponentToActionPoint(nearing, Scaling.createForRicochet(orb:getDrawing(), -3))
           points:setComponentToActionPoint(leaving, Scaling.createForRicochet(orb:getDrawing(), 4))
           still = spawn(0, 0, {physics = fly(500, 500), drawing = ap.PD_SCALE_FLASH}))");
    draw();
    EXPECT_NEAR(point("nearing").getDrawingSize(), 100, 0.1);
    EXPECT_NEAR(point("leaving").getDrawingSize(), 100, 0.1);
    step(1);
    draw();
    EXPECT_NEAR(point("nearing").getDrawingSize(), 400, 0.5);
    EXPECT_NEAR(point("leaving").getDrawingSize(), 50, 0.1);
    EXPECT_EQ(point("still").getDrawingSize(), 50) << "a path without length stays at its start";

    run(R"(assert(not Scaling.createForRicochet(spawn(0, 0, {drawing = ap.PD_FLASH}):getDrawing(), 1))
           assert(not Scaling.createForRicochet(Scaling.create("orb", nil, nil, nil, nil), 1)))");
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR,
                             "createForRicochet can be called only with ScaleFlashDrawing as argument"));
}

TEST_F(Drawings, AGroupTakesTenLooseDrawingsAndOwnsThem) {
    // Of these values only "first" and the nine movies of the loop fit. The group passes over
    // values that are no drawings, the drawing that a point already has, the repeated "first" and
    // "spare", which would be the eleventh.
    run(R"(function movie(scale) return ap.drawing.ScaleFlashDrawing.createZ("orb", scale, "in", "out", nil, nil, 1, 1) end
           local Group = ap.drawing.ComplexDrawing
           assert(Group.create(luax.Table{}) == nil)
           local owned = spawn(0, 0, {inactive = true})
           points:setComponentToActionPoint(owned, movie(9))
           first = movie(1)
           local values = {"text", vec(0, 0), ap.LoosePhysics.create(vec(0, 0), 1, 1), owned:getDrawing(), first, first}
           for index = 2, 10 do values[#values + 1] = movie(index == 7 and 3 or 1) end
           spare = movie(8)
           values[#values + 1] = spare
           orb = spawn(512, 256)
           points:setComponentToActionPoint(orb, Group.create(luax.Table(values)))
           points:setComponentToActionPoint(owned, first)
           empty = spawn(0, 0)
           points:setComponentToActionPoint(empty, Group.create(luax.Table{1})))");
    // The largest member, of scale 3, sets the size: 3 * 50. Had scale 9 or 8 been let in, it
    // would be 450 or 400.
    EXPECT_EQ(point("orb").getDrawingSize(), 150);
    EXPECT_EQ(greenPixels(), 300 * 150);
    run("orb:deactivate() empty:deactivate()");
    // Four steps outlast the four frames of "out". The group then takes "first" with it, while
    // "spare", never accepted, is still alive.
    step(0.105f, 4);
    run("assert(not orb:id() and not empty:id() and isVoidPtrNull(toVoidPtr(first)) and not "
        "isVoidPtrNull(toVoidPtr(spare)))");
}

TEST_F(Drawings, AnAssetFliesThroughTheSceneUnderItsPoint) {
    builder::Image image;
    builder::AssetBuilder dart(image, "dart");
    dart.addSubMesh("shaft", dart.root(), builder::box(0.5, 2, 0.5));
    dart.finish();
    stage.data.writeImage("dart", image);
    cstl::ScopedSingleton<asset::AssetManager> const assets;
    auto const drawScene = [&] {
        draw();
        assets->render(camera->getCamera());
        return stage.screen.capture();
    };

    run(R"(assert(ap.drawing.AssetDrawing.create("absent", 1, 1, 1, 1) == nil)
           -- From depth 10 on the camera's axis to depth 30, 200 pixels to the right.
           dart = spawn(0, 0, {physics = ap.ShootPhysicZ.create(vec(512, 256), vec(712, 256), 1, 1, 1, nil)})
           points:setComponentToActionPoint(dart, ap.drawing.AssetDrawing.create("dart", 10, 30, 1, 3)))");
    step(0.5f);
    assets->render(camera->getCamera());
    EXPECT_EQ(stage.screen.capture().count(black, {0, 0, width, height}), width * height)
        << "nothing shows before it has its place";
    support::Picture const picture = drawScene();
    int const drawn = width * height - picture.count(black, picture.area());
    EXPECT_GT(drawn, 500);
    // Half way the dart is at x = 612, so all that is drawn must lie in the square of 100 pixels
    // around (612, 256).
    EXPECT_EQ(100 * 100 - picture.count(black, {562, 206, 100, 100}), drawn);

    // The camera stands at z = -10 and mirrors x. A pixel is this many units for each unit of depth.
    constexpr float slope = 0.41421356f / 256;
    // The AssetRef is deleted at the end of this statement, so read the matrix only while the dart
    // still flies and keeps the asset.
    math::Matrix43 const& world =
        std::unique_ptr<asset::AssetRef>(assets->getAsset("dart"))->getRoot()->getWorldMatrix();
    // Half way means 100 pixels off the axis at depth 20, which is z = 10. The y axis points along
    // the flight, with the length of the scale, 2.
    EXPECT_THAT(world.translation(), IsWithin(0.001f, math::Vector3(-100 * slope * 20, 0, 10)));
    EXPECT_THAT(world.rows[1],
                IsWithin(0.001f, math::normalized(math::Vector3(-200 * slope * 30, 0, 20)) * 2));

    run("dart:deactivate() dart:deactivate()");
    EXPECT_TRUE(point("dart").isGone());
    EXPECT_EQ(drawScene().count(black, picture.area()), width * height);

    run(R"(dart = spawn(512, 256)
           points:setComponentToActionPoint(dart, ap.drawing.ComplexDrawing.create(luax.Table{ap.drawing.AssetDrawing.create("dart", 10, 30, 1, 3)})))");
    EXPECT_LT(drawScene().count(black, picture.area()), width * height);
    run("points:removePoint(1, dart:id()) assert(dart:getState() == ap.PS_DEAD)");
    EXPECT_EQ(drawScene().count(black, picture.area()), width * height);
    // The asset manager is a local and ends before the fixture does, so the points are cleared
    // while it still exists.
    manager->clear();
}

} // namespace
} // namespace ap
