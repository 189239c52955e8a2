/*
 * Runs Lua scripts in the whole game against data that is generated for each test. The fixture
 * writes textures, a bitmap font, a vector font, a language table and two movies into the game's
 * folder; a test then runs a script, some with a list of timed events, and checks its success or
 * the screenshots. All data has to be written before the script starts. Names and labels in the
 * movies are what scripts can refer to, so they must not be changed on one side only.
 */
#include "tests/support/game/GameRun.h"
#include "tests/support/movies/MovieStage.h"
#include "tools/builder/gfx/TextureBuilder.h"
#include "tools/builder/language/LanguageTable.h"

#include <gmock/gmock.h>

namespace {

using builder::Clip;
using support::isNear;

/// The real game, whose screen is 640 by 360, with the data of this folder's scripts.
class MoviesInTheGame : public testing::Test {
protected:
    MoviesInTheGame() {
        std::string const folder = game.dataPath();
        builder::TextureBuilder("red", builder::Texels::filled(2, 2, 0xFFFF0000)).writeTo(folder);
        builder::TextureBuilder("green", builder::Texels::filled(2, 2, 0xFF00FF00)).writeTo(folder);
        // Made from the same typeface that is stored below as a vector font, so the amount of ink
        // of both can be compared. The ranges cover printable ASCII and the Russian letters from А
        // to я.
        builder::FontBuilder("Bitmap")
            .addTrueType(support::trueTypeFontPath, 28, {{' ', '~'}, {u'А', u'я'}})
            .writeTo(folder);
        game.writeData("sans.ttf", support::readSourceFile(support::trueTypeFontPath));
        builder::LanguageTable table("English");
        // Cyrillic letters, which the bitmap font's second range provides.
        table.add("greeting", "Привет, мир");
        game.writeData("language/English/common.tbl", table.build());
        writeMenu();
        writeLoadingScreen();
    }

    void writeMenu() const {
        builder::MovieBuilder menu("menu", 640, 360);
        menu.setBackground(0xFF000040);
        // Moves 10 pixels a frame, so "near" is at offset 20 and "far" at 80. A pass of ten frames
        // takes only 0.05 seconds.
        Clip& slider = menu.clip("slider", 10).framesPerSecond(200).label(2, "near").label(8, "far");
        slider.place(menu.rectangle({0, 0, 40, 20}, {.color = 0xFF00FFFF})).tween(9, {.x = 90});
        Clip& icon = menu.replaceableClip("icon");
        // Red in the movie, so a green icon on the screen can only come from a replacement.
        icon.place(menu.ellipse(builder::Box::centered(80, 80), {.texture = "red"}));
        menu.root().label(0, "start").place(slider, {.x = 20, .y = 20});
        menu.root().place(icon, {.x = 560, .y = 60});
        // This text and the two below it start out empty and get their words while the game runs.
        menu.root().place(menu.text("latin", "", {.font = "Bitmap"}), {.x = 20, .y = 60});
        menu.root().place(menu.text("cyrillic", "", {.font = "Bitmap"}), {.x = 20, .y = 110});
        menu.root().place(menu.text("vector", "", {.font = "Bitmap"}), {.x = 20, .y = 160});
        menu.root().place(
            menu.text("plain", " !\"#$%&'()*+,-./0123456789:;<=>?@ ABCDEFGHIJKLMNOPQRSTUVWXYZ[\\]^_` "
                               "abcdefghijklmnopqrstuvwxyz{|}~ The quick brown fox jumps over the lazy dog"),
            {.x = 20, .y = 200, .scale = 2.1333f});
        menu.writeTo(game.dataPath());
    }

    void writeLoadingScreen() const {
        builder::MovieBuilder loading("loading", 640, 360);
        for (int index = 0; index < 120; ++index) {
            Clip& dot = loading.clip("dot" + std::to_string(index), 2).framesPerSecond(100);
            // Visible only in the second of its two frames, so each dot blinks as long as the
            // movie plays.
            dot.place(loading.rectangle({0, 0, 4, 20}, {.name = "dot", .color = 0xFF00FF00})).onlyIn(1);
            // The dots are 4 pixels wide and 5 apart; the last one starts at 20 + 119 * 5 = 615,
            // still on the screen.
            loading.root().place(dot, {.x = 20 + 5.0f * static_cast<float>(index), .y = 300});
        }
        // It keeps changing its size, so the render thread keeps laying it out.
        Clip& pulse = loading.clip("pulse", 2);
        pulse.place(loading.text("status", "", {.font = "Sans"})).tween(1, {.scale = 1.1f});
        loading.root().place(pulse, {.x = 20, .y = 100});
        loading.root().place(loading.rectangle({20, 20, 100, 40}, {.name = "cancel"}));
        loading.writeTo(game.dataPath());
    }

    // Constructed before the fixture's body runs, which already needs its data folder.
    support::GameRun game;
};

TEST_F(MoviesInTheGame, ScriptsPlayThemAndChangeTheirTextsAndPictures) {
    ASSERT_TRUE(game.runScript("tests/swf/scripts/Menu.lua"));
}

TEST_F(MoviesInTheGame, WhatAScriptSetsUpIsOnTheScreenAlsoAfterTheBackground) {
    // One screenshot is taken before the game goes to the background and one well after its
    // return, so both show the same scene.
    ASSERT_TRUE(game.runScript("tests/swf/scripts/Picture.lua",
                               "300 shot before.png\n400 background\n500 foreground\n900 shot after.png"));
    support::Picture const picture = game.shot("before.png");
    EXPECT_THAT(picture.at(300, 10), isNear({0, 0, 64}));
    // The slider covers this point only from frame 7 on: there it reaches from 20 + 70 = 90 to
    // 130.
    EXPECT_THAT(picture.at(120, 30), isNear({0, 255, 255}));
    EXPECT_THAT(picture.at(560, 60), isNear({0, 255, 0}));
    // At half its size, this text takes two lines of a fifth of the screen.
    int const latinInk = picture.count({255, 0, 0}, picture.area(), 100);
    EXPECT_GT(latinInk, 100);
    // The box is 128 by 34 pixels. Finding all red ink of the screen inside it shows that the text
    // was wrapped and nothing spilled over.
    EXPECT_EQ(picture.count({255, 0, 0}, {20, 60, 640 / 5, 34}, 100), latinInk);
    // The same words in the same face and size, from the bitmap font and from the vector font.
    int const bitmapInk = picture.count({255, 255, 0}, {0, 100, 640, 50}, 100);
    EXPECT_GT(bitmapInk, 500);
    // The two fonts are rasterised differently, so a quarter more or less ink is allowed.
    EXPECT_NEAR(picture.count({255, 0, 255}, {0, 150, 640, 55}, 100), bitmapInk, bitmapInk / 4);
    // Not one pixel may differ, so textures, texts and the slider's frame must all have come back.
    EXPECT_EQ(game.shot("after.png").countDifferences(picture, picture.area()), 0);
}

TEST_F(MoviesInTheGame, TheLoadingScreenPlaysWhileAScriptWorksOnItsMovie) {
    // The touch at 40, 40 falls on the "cancel" rectangle, which spans 20 to 120 across and 20 to
    // 60 down.
    ASSERT_TRUE(game.runScript("tests/swf/scripts/LoadingScreen.lua", "0 touch down 0 40 40"));
}

} // namespace
