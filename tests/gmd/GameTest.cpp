/*
 * Runs Lua scripts in a whole game and judges debug drawing by a screenshot, the log output and
 * the script's own success.
 */
#include "tests/support/game/GameRun.h"
#include "tests/support/movies/MovieStage.h"

using support::isNear;
using support::Picture;

namespace {

TEST(DebugDrawingInTheGame, ShowsTheShapesOfTheRunningScripts) {
    support::GameRun game;
    ASSERT_TRUE(game.runScript("tests/gmd/scripts/Gallery.lua", "1500 shot gallery.png"));
    Picture const picture = game.shot("gallery.png");
    EXPECT_THAT(picture.at(40, 40), isNear({0, 0, 255}));
    EXPECT_THAT(picture.at(120, 40), isNear({0, 255, 255}));
    EXPECT_GT(picture.count({0, 255, 0}, {0, 150, 200, 150}), 500);
    // Magenta must not appear anywhere in the picture, not just at sampled points.
    EXPECT_EQ(picture.count({255, 0, 255}, picture.area()), 0);
    EXPECT_THAT(game.output(), testing::Not(testing::HasSubstr("Font instance wasn't deleted")));
}

TEST(DebugDrawingInTheGame, GoesOnDuringTheLoadingScreen) {
    support::GameRun game;
    // The font and the loading movie must be in the game's data folder before the script starts.
    support::blockFont().writeTo(game.dataPath());
    builder::MovieBuilder("loading", 640, 360).writeTo(game.dataPath());
    EXPECT_TRUE(game.runScript("tests/gmd/scripts/LoadingScreen.lua"));
}

} // namespace
