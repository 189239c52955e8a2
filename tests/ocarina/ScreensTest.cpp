/*
 * Walks through the help, settings and colour screens by touch and back key, and recognises the
 * current screen by the colour of a few pixels. A `Player` or `Events` script is collected first
 * and run by `play`, and screenshots, saved settings, audio and output are examined afterwards.
 * Because the root folder outlives a run, a second `play` in the same test shows what was saved.
 * Touch positions are fixed screen coordinates, so a changed layout needs changed numbers here.
 */
#include "tests/ocarina/Sorvinta.h"

#include <filesystem>

using support::Events;
using support::isNear;
using support::Rgb;
using testing::HasSubstr;

namespace {

// At (60, 1000) these two tell the screens apart: the colour screen has its card there, while the
// settings show their bare background.
constexpr Rgb settingsBackground{42, 26, 34};
constexpr Rgb card{64, 42, 53};

} // namespace

TEST_F(Sorvinta, TheBackKeyEndsTheSplashClosesEachScreenAndThenQuits) {
    Player player;
    player.shot("main.png").openHelp().shot("help.png").back().shot("after-help.png");
    player.openSettings()
        .press(603, 518)
        .shot("colours.png")
        .back()
        .shot("settings.png")
        .back()
        .shot("again.png");
    // Back on the main screen quits, so the screenshot asked for after it must never be written.
    player.blow().back().shot("too-late.png");
    play(player);
    EXPECT_THAT(app.shot("main.png").at(10, 10), isNear(defaultBack));
    EXPECT_THAT(app.shot("help.png").at(60, 640), isNear(card));
    EXPECT_THAT(app.shot("after-help.png").at(10, 10), isNear(defaultBack));
    EXPECT_THAT(app.shot("colours.png").at(60, 1000), isNear(card));
    EXPECT_THAT(app.shot("settings.png").at(60, 1000), isNear(settingsBackground));
    EXPECT_THAT(app.shot("again.png").at(10, 10), isNear(defaultBack));
    EXPECT_FALSE(std::filesystem::exists(app.root().path("too-late.png")));
    // The whole output is compared, so a single message about a missing file fails the test.
    EXPECT_EQ(app.output(), "platform: the root folder is " + app.root().path() + "/\n")
        << "every resource was found";
}

TEST_F(Sorvinta, ColoursAndAutoPlayAreSetByTouchAndSurviveARestart) {
    Player player;
    player.openHelp().press(360, 1055).openSettings().press(600, 230);
    // White for the background and black for the holes are confirmed; a last change is cancelled.
    player.press(603, 518).press(65, 455).press(220, 372).press(360, 845).press(500, 1005).shot(
        "settings.png");
    // This visit ends with the touch at (200, 1005), which cancels it, so the holes must stay
    // black. The touch at (360, 1118) then closes the settings.
    player.press(603, 726).press(600, 480).press(200, 1005).press(360, 1118).shot("main.png");
    play(player);
    // Comparing the complete text also shows that nothing else was saved, such as a first blow
    // that never happened.
    EXPECT_EQ(settings(), "[Setup]\nAutoPlay=1\nBackColor=255,255,255,255\nHoleColor=0,0,0,255\n");
    EXPECT_THAT(app.shot("settings.png").at(603, 726), isNear({0, 0, 0}));
    EXPECT_THAT(app.shot("main.png").at(230, 402), isNear({0, 0, 0}));

    Player next;
    // Nobody blows in this run, so a sound proves that auto-play was saved. Fingering 4 is A4
    // itself, hence 0 semitones.
    next.shot("restarted.png").cover(4).idle(320);
    play(next);
    EXPECT_THAT(app.shot("restarted.png").at(10, 10), isNear({255, 255, 255}));
    EXPECT_THAT(app.shot("restarted.png").at(230, 402), isNear({0, 0, 0}));
    expectNote(app.audio().sounds().at(0), 0);
}

TEST_F(Sorvinta, AScreenThatReportsTwiceIsClosedOnce) {
    // Both back keys fall into the splash. If the second reached the main screen, the application
    // would quit and leave no screenshot.
    play(Events().idle(80).then("key back").then("key back").idle(80).then("shot main.png"));
    EXPECT_THAT(app.shot("main.png").at(10, 10), isNear(defaultBack));

    Player player;
    // The settings' own button and the back key both ask to close the same screen; acting on both
    // would close the main screen too.
    player.openSettings().touch("down", 0, 360, 1118).touch("up", 0, 360, 1118);
    play(player.back().shot("again.png"));
    EXPECT_THAT(app.shot("again.png").at(10, 10), isNear(defaultBack));
}

TEST_F(Sorvinta, TwoFingersOnTheMenuOpenOnlyTheFirstScreen) {
    Player player;
    player.press(640, 80);
    // Both fingers are down before either is lifted. If the second release opened a screen as
    // well, a single step back would not lead to the main screen.
    player.touch("down", 1, 528, 80).touch("down", 2, 416, 80).touch("up", 1, 528, 80).wait(10);
    player.touch("up", 2, 416, 80).idle(320);
    play(player.shot("settings.png").back().shot("main.png"));
    EXPECT_THAT(app.shot("settings.png").at(60, 1000), isNear(settingsBackground));
    EXPECT_THAT(app.shot("main.png").at(10, 10), isNear(defaultBack));
}

TEST_F(Sorvinta, SettingsThatAreOpenAtTheEndAreSaved) {
    // The script ends with the settings still open, so the change has to be saved while the
    // application shuts down.
    play(Player().openSettings().press(600, 230));
    EXPECT_THAT(settings(), HasSubstr("AutoPlay=1"));
}

TEST_F(Sorvinta, ADamagedSettingsFileGivesTheDefaults) {
    // Several kinds of damage at once: stray bytes at the start, a value that is no number, a key
    // without a value, and a section header that breaks off.
    app.root().write("data/info.ini", "\x89PNG\n[Setup]\nAutoPlay=yes\nHoleColor\n[Set");
    play(Player().shot("main.png").cover(1).idle(120));
    EXPECT_THAT(app.shot("main.png").at(10, 10), isNear(defaultBack));
    EXPECT_THAT(app.shot("main.png").at(230, 402), isNear(defaultHole));
    // A covered hole without breath is silent only if auto-play has fallen back to off.
    EXPECT_EQ(app.audio().peak(), 0);
    EXPECT_THAT(app.output(), HasSubstr("info.ini is damaged"));
}

TEST_F(Sorvinta, WithoutAnyResourcesTheOpenNoteStillSounds) {
    std::filesystem::remove_all(app.root().path("res"));
    play(Player().cover(3).blow().press(640, 80));
    // The 3 is a pitch, not the fingering: open holes sound 3 semitones above A4, whereas
    // fingering 3 would give 6 below. The samples are in `data`, so they survive the removal of
    // `res`.
    expectNote(app.audio().sounds().at(0), 3);
}
