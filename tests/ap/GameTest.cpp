/*
 * Runs whole Lua scripts in the game with a prepared list of touches, pauses and screenshots, and
 * then judges the saved pictures by colour. Textures, scenery and emitters have to be written to
 * the data path before runScript starts the game. Orbs are green, trails and particles red, and
 * the scenery is blue so that it adds to neither count.
 */
#include "tests/support/arena/Arena.h"
#include "tests/support/game/GameRun.h"
#include "tools/builder/DataFile.h"
#include "tools/builder/Output.h"
#include "tools/builder/asset/AssetBuilder.h"
#include "tools/builder/gfx/TextureBuilder.h"
#include "tools/builder/part/EmitterLibrary.h"

namespace {

using support::Picture;

constexpr support::Rgb green{0, 255, 0};
constexpr support::Rgb red{255, 0, 0};

/// The real game, whose screen is 640 by 360.
class PointsInTheGame : public testing::Test {
protected:
    PointsInTheGame() {
        support::writeOrb(game.dataPath());
        builder::TextureBuilder("white", builder::Texels::filled(2, 2, gfx::opaqueWhite))
            .writeTo(game.dataPath());
    }

    /// The place in the plane z = 0 that the camera, which mirrors x, shows at a pixel.
    static math::Vector3 behind(float x, float y) {
        // Half the view's height, 180 pixels, spans 10 * 0.41421356 units at depth 10, so a unit
        // is about 43.5 pixels. Pixel (380, 240) becomes about (-1.38, -1.38, 0).
        constexpr float unitsPerPixel = 10 * 0.41421356f / 180;
        return {(320 - x) * unitsPerPixel, (180 - y) * unitsPerPixel, 0};
    }

    /// A wall that falls to the right at 45 degrees through (180, 260), and a goal to its right.
    void writeScenery() const {
        constexpr float leg = 0.70710678f;
        builder::MeshMaterial const blue{.color = {0, 0, 1, 1}};
        builder::Image image;
        builder::AssetBuilder scenery(image, "scenery");
        // The second row turns the long y axis of the box towards -x and -y. As the camera mirrors
        // x, that shows as right and down.
        auto& wall = scenery.addNode("wall", scenery.root(),
                                     {{{-leg, leg, 0}, {-leg, -leg, 0}, math::vUnitZ, behind(180, 260)}});
        scenery.addSubMesh("wall", wall, builder::box(0.1, 4, 0.1), blue);
        auto& goal = scenery.addNode("goal", scenery.root(), math::translationMatrix(behind(380, 240)));
        scenery.addSubMesh("goal", goal, builder::box(1.4, 1.4, 0.1), blue);
        scenery.finish();
        game.writeData("scenery", builder::dataFile("scenery", image));
    }

    /// Whether an orb, which is 40 by 20 pixels less its marks, is centred there.
    static bool showsOrbAt(Picture const& picture, int x, int y) {
        // The full block has 800 pixels. The threshold leaves room for up to 99 that marks hide,
        // yet fails when an orb is clearly off its place.
        return picture.count(green, {x - 20, y - 10, 40, 20}) > 700;
    }

    support::GameRun game;
};

TEST_F(PointsInTheGame, FingersCatchDragFuseCutAndThrowThem) {
    writeScenery();
    support::Events events;
    events.idle(300).then("shot spawned.png");
    events.touch("down", 0, 105, 60).touch("down", 1, 300, 65).idle(100);
    events.touch("move", 0, 180, 100).touch("move", 1, 300, 150).idle(500).then("shot dragged.png");
    // Finger 1 brings its orb to within 20 pixels of the one that finger 0 still holds at (180,
    // 100), which fuses them.
    events.touch("move", 1, 200, 100).idle(500).touch("up", 1, 200, 100);
    // Finger 2 goes down beside the third orb and sweeps from x = 450 to 550, straight across it
    // at (500, 60).
    events.touch("down", 2, 450, 60).idle(100).touch("move", 2, 550, 60).idle(100).touch("up", 2, 550, 60);
    events.idle(1000).then("shot fused.png");
    // Finger 0 lets go while moving down, so its orb flies to the wall at (180, 260) and is turned
    // right towards the goal.
    events.touch("move", 0, 180, 140).touch("up", 0, 180, 140).idle(3000).then("shot hit.png");
    ASSERT_TRUE(game.runScript("tests/ap/scripts/Duel.lua", events.lines()));

    Picture const spawned = game.shot("spawned.png");
    EXPECT_TRUE(showsOrbAt(spawned, 100, 60) && showsOrbAt(spawned, 300, 60) && showsOrbAt(spawned, 500, 60));
    Picture const dragged = game.shot("dragged.png");
    EXPECT_TRUE(showsOrbAt(dragged, 180, 100) && showsOrbAt(dragged, 300, 150) &&
                showsOrbAt(dragged, 500, 60));
    Picture const fused = game.shot("fused.png");
    EXPECT_TRUE(showsOrbAt(fused, 180, 100));
    // One orb has at most 40 * 20 green pixels, so a second one anywhere would exceed this.
    EXPECT_LE(fused.count(green, fused.area()), 40 * 20) << "the other two have gone";

    Picture const hit = game.shot("hit.png");
    Picture::Position const rest = hit.centerOf(green, hit.area()).value_or(Picture::Position());
    EXPECT_LT(std::hypot(rest.x - 380, rest.y - 240), 76);
    EXPECT_GT(hit.count(red, {170, 170, 20, 30}), 150) << "the trail down to the wall";
    EXPECT_GT(hit.count(red, {230, 200, 30, 90}), 150) << "and on from it";
}

TEST_F(PointsInTheGame, ParticlesBurnWhereTheirPointIsUntilItDisappears) {
    builder::EmitterLibrary library;
    library.atlas.addFrame("square", 8, [](float, float) { return gfx::Color{1, 1, 1, 1}; });
    // Many short-lived particles of one unit, so that every frame shows some and none lingers.
    builder::EmitterDescription& flame = library.emitters.emplace_back("flame", "square");
    flame.color = 0xFFFF0000;
    flame.intensity = 20000;
    flame.timeLife = 0.003f;
    library.writeCompiled(game.dataPath());

    support::Events events;
    events.idle(400).then("shot burning.png").idle(400).then("shot out.png");
    ASSERT_TRUE(game.runScript("tests/ap/scripts/Flames.lua", events.lines()));

    // A unit is 43.5 pixels at depth 10, and the squares, turned every way, fill the circle of their
    // diagonal.
    Picture const burning = game.shot("burning.png");
    // One row of pixels through the middle measures the diameter: 43.5 * 1.414 is about 61.5. The
    // other flame shows at half that size, about 31.
    EXPECT_NEAR(burning.count(red, {140, 90, 120, 1}), 61, 4);
    EXPECT_NEAR(burning.count(red, {440, 270, 120, 1}), 31, 4);
    EXPECT_NEAR(burning.centerOf(red, {0, 0, 320, 360}).value_or(Picture::Position()).x, 200, 1.5);
    Picture const out = game.shot("out.png");
    EXPECT_EQ(out.count(red, out.area()), 0);
}

} // namespace
