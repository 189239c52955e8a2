#include "tests/support/assets/SliderAsset.h"
#include "tests/support/game/GameRun.h"

namespace {

class AssetsInGame : public testing::Test {
protected:
    AssetsInGame() { game.writeData("assets/slider", support::sliderAsset("assets/slider")); }

    support::GameRun game;
};

TEST_F(AssetsInGame, AStateChangeMovesTheCloneAloneAndIsHeard) {
    // The script can't choose the moment of a shot, so it moves nothing before the first.
    ASSERT_TRUE(game.runScript("tests/asset/Showing.lua", "500 shot before.png\n3000 shot after.png"));

    // A unit is 80 pixels: the original is above the centre, and the clone below it.
    constexpr support::Rgb red = {255, 0, 0};
    constexpr support::Picture::Area upperHalf = {0, 0, 640, 180};
    constexpr support::Picture::Area lowerHalf = {0, 180, 640, 180};
    for (auto const& [name, cloneX] : {std::pair("before.png", 320), {"after.png", 480}}) {
        support::Picture const picture = game.shot(name);
        ASSERT_NEAR(picture.count(red, picture.area()), 2 * 80 * 80, 400) << name;
        EXPECT_NEAR(picture.centerOf(red, upperHalf)->x, 320, 2) << name;
        EXPECT_NEAR(picture.centerOf(red, lowerHalf)->x, cloneX, 2) << name;
    }
}

TEST_F(AssetsInGame, TheScriptInterfaceWorks) {
    game.writeData("assets/second", support::sliderAsset("assets/second"));
    EXPECT_TRUE(game.runScript("tests/asset/Interface.lua"));
}

} // namespace
