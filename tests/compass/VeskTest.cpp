/*
 * Runs the compass application as a whole and judges it by its screenshots, its settings file and
 * its output. Most tests write a script of events, play it in a separate process that has to end
 * with 0, and measure the angle of coloured pixels round the dial. Others drive the application
 * inside the test process through the shared session, or in a window on a virtual desktop. The
 * application's root folder lasts for a whole test, so settings and damage carry over from one run
 * to the next.
 */
#include "apps/compass/VESK.h"
#include "apps/compass/CompassForm.h"
#include "platform/controls/Footer.h"
#include "platform/controls/Frame.h"
#include "platform/controls/Label.h"
#include "platform/host/InputEvent.h"
#include "platform/host/Session.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/program/VirtualDesktop.h"

#include <SDL.h>

#include <cmath>
#include <csignal>
#include <filesystem>
#include <numbers>

using support::Events;
using support::isNear;
using support::Picture;
using support::Rgb;
using testing::HasSubstr;

namespace {

constexpr Rgb roseNorth{255, 77, 77};
constexpr Rgb qiblaArrow{46, 204, 113};
constexpr Picture::Area qiblaText{0, 945, 400, 100};

/// Clockwise from straight up: where the pixels of that colour lie, seen from the middle of the dial.
double directionOf(Picture const& picture, Rgb color, int centreX, int centreY, int tolerance) {
    constexpr int reach = 260;
    auto const position =
        picture.centerOf(color, {centreX - reach, centreY - reach, 2 * reach, 2 * reach}, tolerance);
    // The screen's y grows downwards, so it is subtracted the other way round. Pixels centred 100
    // to the right of the middle give atan2(100, 0), or 90 degrees. NaN stands for a colour that
    // isn't there; it fails every comparison, and some tests ask for it.
    return position ? std::atan2(position->x - centreX, centreY - position->y) * 180 / std::numbers::pi : NAN;
}

double onRose(Picture const& picture, Rgb color) {
    return directionOf(picture, color, 360, 579, support::colorTolerance);
}

// The drawn compass has its middle lower than the rose has, and its red is matched with a wide
// tolerance.
double onVectorCompass(Picture const& picture) {
    return directionOf(picture, {220, 0, 0}, 360, 634, 60);
}

struct Vesk : testing::Test {
    // A failed assertion here ends only this helper, so the calling test goes on with its own
    // checks.
    void play(Events const& events) { ASSERT_EQ(app.run(events.thenQuit()), 0) << app.output(); }
    std::string settings() const { return app.root().read("data/app-registry.ini"); }

    /// Until the dial has come to rest.
    static Events& face(Events& events, int heading) {
        // The sensor's azimuth is half a turn from the heading, so 40 is sent as 220.
        return events.then("tilt " + std::to_string((heading + 180) % 360) + " 0 0").idle(640);
    }

    support::Program app{"vesk"};
};

} // namespace

TEST_F(Vesk, TheLabelFollowsTheSensorRoundTheCircleWithAndWithoutInterpolation) {
    using namespace compass;
    setenv("OSP_APP_ROOT", app.root().path().c_str(), true);
    platform::Session& session = platform::Session::instance();
    platform::Surroundings::instance().hasSensors = true;
    for (std::string const interpolation : {"0", "1"}) {
        // Has to be written before the application is initialised, which is when it is to find the
        // setting.
        app.root().write("data/app-registry.ini",
                         "[Application]\nNormalization=0\nInterpolation=" + interpolation);
        VESK vesk;
        vesk.OnAppInitializing(*vesk.GetAppRegistry());
        // The session outlives each VESK and is still visible after the first round. Hiding it
        // first makes the second round's showing a change as well.
        session.deliver(platform::event::Visibility{false});
        session.deliver(platform::event::Visibility{true});
        Label const* const label = vesk.GetAppFrame()->GetControl<Label>("IDC_LABEL1", true);
        // The steps cross both seams: the azimuth wraps between 359 and 1, where the heading goes
        // from 179 to 181, and the last step takes the heading from 359 to 25.
        for (auto const& [azimuth, text] : {std::pair{270.0f, "90° E"},
                                            {359.0f, "179° S"},
                                            {1.0f, "181° S"},
                                            {135.0f, "315° NW"},
                                            {179.0f, "359° N"},
                                            {205.0f, "25° N NE"}}) {
            session.deliver(platform::event::Tilt{{azimuth, 0, 0}});
            // With interpolation the label gets there gradually, so the session runs until the
            // text matches, for a minute at most.
            EXPECT_TRUE(session.runUntil([&, text = text] { return label->GetText() == text; },
                                         std::chrono::minutes(1)))
                << label->GetText().ToUtf8() << " instead of " << text;
        }
    }
}

TEST_F(Vesk, ThemeBlocksWithATextOrAnIconCanJoinTheFooter) {
    using namespace compass;
    setenv("OSP_APP_ROOT", app.root().path().c_str(), true);
    platform::Session& session = platform::Session::instance();
    VESK vesk;
    vesk.OnAppInitializing(*vesk.GetAppRegistry());
    session.deliver(platform::event::Visibility{true});
    auto* const form = dynamic_cast<CompassForm*>(vesk.GetAppFrame()->GetCurrentForm());
    Footer const& footer = *form->GetFooter();
    form->AddThemedFooterItem("Button3");
    EXPECT_EQ(footer.GetItemCount(), 1);
    form->AddThemedFooterItem("Button2");
    EXPECT_EQ(footer.GetItemCount(), 2);

    // Three quarters of the width is the middle of the second of two equal items, so the tap tests
    // that the item added last also works.
    Point const settings = footer.GetPosition() + Point{footer.GetWidth() * 3 / 4, footer.GetHeight() / 2};
    for (auto const phase : {platform::TouchPhase::Down, platform::TouchPhase::Up}) {
        session.deliver(platform::event::Touch{phase, 0, settings});
    }
    EXPECT_NE(vesk.GetAppFrame()->GetCurrentForm(), form);
}

TEST_F(Vesk, KeepsTheScreenOnAgainWheneverItMayHaveGoneOff) {
    setenv("OSP_APP_ROOT", app.root().path().c_str(), true);
    // The environment must be set before the session is opened. SDL's dummy driver needs no
    // display but still keeps the state of the screen saver.
    setenv("OSP_HEADLESS", "0", true);
    setenv("SDL_VIDEODRIVER", "dummy", true);
    platform::Session& session = platform::Session::instance();
    ASSERT_EQ(session.open(), Tizen::Result::Success);
    compass::VESK vesk;
    vesk.OnAppInitializing(*vesk.GetAppRegistry());
    // Each round first checks that the screen is kept on, then lets it go off and sends one
    // notice. The effect of a notice is thus checked at the start of the next round, and that of
    // the last one after the loop.
    for (auto const notice : {&compass::VESK::OnForeground, &compass::VESK::OnScreenOn}) {
        EXPECT_TRUE(support::waitUntil([] { return !SDL_IsScreenSaverEnabled(); }));
        session.keepScreenOn(false);
        EXPECT_TRUE(support::waitUntil([] { return SDL_IsScreenSaverEnabled(); }));
        (vesk.*notice)();
    }
    EXPECT_TRUE(support::waitUntil([] { return !SDL_IsScreenSaverEnabled(); }));
    // The session is shared by the whole process, so it must not stay open for later tests.
    session.close();
}

TEST_F(Vesk, TheRoseTurnsAndTheArrowPointsToTheQibla) {
    Events events;
    // The tap turns the Qibla display on before there is a location, so the first picture shows
    // the waiting state.
    face(events, 40).tap(78, 174).idle(80).then("shot waiting.png");
    events.then("location 52.52 13.405").idle(240).then("shot berlin.png");
    events.then("location -6.2 106.8167").idle(240).then("shot jakarta.png");
    // This time the display is turned off by way of the menu.
    events.tap(360, 1232).tap(480, 1120).idle(80).then("shot off.png");
    play(events);

    Picture const waiting = app.shot("waiting.png");
    // The rose turns against the heading, so at 40 its north lies at -40.
    EXPECT_NEAR(onRose(waiting, roseNorth), -40, 2);
    EXPECT_GT(waiting.count({255, 0, 0}, qiblaText), 100);
    EXPECT_TRUE(std::isnan(onRose(waiting, qiblaArrow)));
    // The arrow shows the bearing less the heading: 137 from Berlin gives 97 on the screen. From
    // Jakarta the bearing is 295, or -65, which gives -105.
    EXPECT_NEAR(onRose(app.shot("berlin.png"), qiblaArrow), 137 - 40, 1);
    EXPECT_GT(app.shot("berlin.png").count({0, 255, 0}, qiblaText), 100);
    EXPECT_NEAR(onRose(app.shot("jakarta.png"), qiblaArrow), -65 - 40, 1);
    EXPECT_TRUE(std::isnan(onRose(app.shot("off.png"), qiblaArrow)));
    EXPECT_EQ(app.shot("off.png").count({0, 255, 0}, qiblaText), 0);
    EXPECT_THAT(app.output(), Not(HasSubstr("Unknown Theme Value")));
    // The last message of the platform must be the one about the root folder, so nothing was
    // reported after it.
    EXPECT_EQ(app.output().rfind("platform: "), app.output().find("platform: the root folder is "))
        << "every picture was found";
}

TEST_F(Vesk, ALocationIsShownThoughNothingElseAsksForARedraw) {
    // Without interpolation and with the dial at rest, no animation can bring the new text to the
    // screen by chance.
    app.root().write("data/app-registry.ini", "[Application]\nInterpolation=0");
    Events events;
    face(events, 0).tap(78, 174).idle(80).then("location 52.52 13.405").idle(240).then("shot berlin.png");
    play(events);
    EXPECT_GT(app.shot("berlin.png").count({0, 255, 0}, qiblaText), 100);
}

TEST_F(Vesk, SettingsAndThemeSurviveARestart) {
    // A first run without any events must leave a file with the defaults.
    play(Events());
    EXPECT_EQ(settings(),
              "[Application]\nInterpolation=1\nNormalization=1\nPanningDetection=1\nTheme=Vesk\n");

    Events events;
    // Opens the settings, switches interpolation and normalization off, picks another theme and
    // goes back.
    events.tap(642, 174).tap(360, 240).tap(360, 520).tap(360, 720).then("key back");
    play(face(events, 120).then("shot same-run.png"));
    EXPECT_EQ(settings(),
              "[Application]\nInterpolation=0\nNormalization=0\nPanningDetection=1\nTheme=Outline\n");
    // The old rose is still shown in the same run; the new theme appears only after the restart
    // below.
    EXPECT_NEAR(onRose(app.shot("same-run.png"), roseNorth), -120, 2);

    Events restarted;
    play(face(restarted, 120)
             .then("shot outline.png")
             .tap(600, 165)
             .then("shot settings.png")
             .then("key back"));
    EXPECT_NEAR(onVectorCompass(app.shot("outline.png")), -120, 1);
    Picture const shown = app.shot("settings.png");
    constexpr Rgb switchedOn{217, 165, 49};
    EXPECT_THAT(shown.at(630, 243), Not(isNear(switchedOn)));
    // Panning detection was left on, so its switch shows that the colour above is missing because
    // of the setting and not because of the drawing.
    EXPECT_THAT(shown.at(585, 381), isNear(switchedOn));
    EXPECT_THAT(settings(), HasSubstr("Interpolation=0\nNormalization=0\nPanningDetection=1\nTheme=Outline"));
}

TEST_F(Vesk, SettingsSurviveAKillOnceTheyAreClosedAndAnEndWhileTheyAreOpen) {
    Events events;
    events.tap(642, 174).tap(360, 240);
    // The copy gets the closing key, so that the original script can be played later without it.
    support::Process& process = app.start(Events(events).then("key back").lines());
    EXPECT_TRUE(support::waitUntil([&] { return settings().find("Interpolation=0") != std::string::npos; }));
    // The process can't catch this signal, so whatever is in the file was written when the
    // settings were closed.
    process.kill(SIGKILL);
    process.wait();

    // The same tap now switches the stored 0 back to 1, and the application ends with the settings
    // still open.
    play(events);
    EXPECT_THAT(settings(), HasSubstr("Interpolation=1"));
}

TEST_F(Vesk, ALongThemeNameSlidesToItsEndUnderAFinger) {
    // The spaces keep the two letters at the end far from the first one, so white pixels at the
    // end of the row can only come from them.
    std::string const name = "A" + std::string(44, ' ') + "WW";
    app.root().write("data/Themes/" + name + "/" + name + ".css", "");
    Events events;
    // The finger is put down and not lifted, because the name has to slide while it is held.
    events.tap(642, 174).then("shot resting.png").touch("down", 0, 360, 720).idle(960).then("shot held.png");
    play(events);
    constexpr Picture::Area endOfRow{400, 690, 200, 60};
    EXPECT_EQ(app.shot("resting.png").count({255, 255, 255}, endOfRow), 0);
    EXPECT_GT(app.shot("held.png").count({255, 255, 255}, endOfRow), 100);
}

TEST_F(Vesk, QuitsOnlyWhenTheDialogIsConfirmed) {
    Events events;
    events.then("key back").wait(10).then("dialog cancel").wait(10).then("shot alive.png");
    // The menu leads to the same question as the back key does. After it is confirmed, the script
    // goes on to ask for a picture that must not be taken any more.
    events.tap(360, 1232)
        .tap(480, 1210)
        .then("shot asking.png")
        .then("dialog ok")
        .wait(10)
        .then("shot too-late.png");
    play(events);
    EXPECT_THAT(app.shot("asking.png").at(100, 720), isNear({38, 132, 222}));
    EXPECT_TRUE(std::filesystem::exists(app.root().path("alive.png")));
    EXPECT_FALSE(std::filesystem::exists(app.root().path("too-late.png")));
}

TEST_F(Vesk, AMissingOrDamagedThemeGivesTheVectorCompassWhichWithoutSensorsPointsUp) {
    // The damages add up, as each run works in the same folder: a broken picture, a style file
    // full of binary data, a style with the largest int and a negative height, and no themes at
    // all.
    std::function<void()> const damages[] = {
        [&] { app.root().write("data/Themes/Vesk/rose@1.5x.png", "no picture"); },
        [&] {
            app.root().write("data/Themes/Vesk/Vesk.css",
                             app.root().read("data/Themes/Vesk/needle@1.5x.png"));
        },
        [&] { app.root().write("data/Themes/Vesk/Vesk.css", "* {\nText: x\nLeft: 2147483647\nHeight: -5"); },
        [&] { std::filesystem::remove_all(app.root().path("data/Themes")); },
    };
    for (auto const& damage : damages) {
        damage();
        // Opening and leaving the settings gives the application a chance to save them, and the
        // name of the unusable theme must still be kept.
        play(Events().then("shot compass.png").tap(360, 1232).tap(480, 1030).idle(40).then("key back"));
        EXPECT_NEAR(onVectorCompass(app.shot("compass.png")), 0, 1);
        EXPECT_THAT(app.output(), HasSubstr("Magnetic sensor is not available."));
        EXPECT_THAT(settings(), HasSubstr("Theme=Vesk"));
    }
}

TEST_F(Vesk, TheArrowKeysTurnItInAWindow) {
    support::VirtualDesktop desktop(1000, 1500);
    // The application must be tied to the desktop before it starts.
    desktop.host(app);
    support::Process& process = app.start("");
    auto const window = desktop.focusWindow("vesk");
    auto const comesToFace = [&](double heading) {
        return support::waitUntil([&] {
            // The picture shows the whole desktop, so the window's position is added to the middle
            // of the dial. Until the rose has been drawn the angle is NaN, the comparison fails
            // and the wait goes on.
            return std::abs(directionOf(desktop.picture(), roseNorth, window.x + 360, window.y + 579, 6) +
                            heading) < 2;
        });
    };
    EXPECT_TRUE(comesToFace(0));
    // Seven steps to the right and one to the left leave six, so a step is 5 degrees.
    desktop.xdotool("key Right Right Right Right Right Right Right Left");
    EXPECT_TRUE(comesToFace(30));
    // Escape asks whether to quit, and Return confirms it.
    desktop.xdotool("key Escape Return");
    EXPECT_EQ(process.wait(), 0) << app.output();
}
