/*
 * Tests a full-screen OpenGL program in landscape, together with what the platform lays over its
 * picture or runs beside it: an edit field, a message box, a second drawing thread and sound. Each
 * test starts the same probe in the mode that it names, plays a script of events, and then looks
 * at the reports, pictures or recorded sound.
 */
#include "tests/platform/Probes.h"

using support::Events;
using support::isNear;
using support::Picture;
using testing::ElementsAre;

namespace {

struct GameScreen : testing::Test {
    void play(Events const& events, char const* mode) {
        EXPECT_EQ(probe.run(events.thenQuit(), {mode}), 0) << probe.output();
    }

    support::Program probe{"tests/gl_probe"};
};

} // namespace

TEST_F(GameScreen, ShowsAnEditFieldOverTheUprightOpaqueGlPicture) {
    Events events;
    // Finger 4 goes down while the edit field is shown and is lifted after "enter" has closed it.
    // The text that comes later has no field to go to and is not reported.
    events.then("text hello").then("shot typing.png").touch("down", 4, 10, 10).then("enter");
    play(events.wait(1).touch("up", 4, 10, 10).then("text lost").then("shot after.png"), "keyboard");
    EXPECT_THAT(reportsOf(probe), ElementsAre("sent hello", "released 4")) << "the finger outlives its form";

    Picture const typing = probe.shot("typing.png");
    EXPECT_EQ(typing.width(), 1280);
    // Red at the top left and blue at the bottom right show that the picture is not upside down,
    // although OpenGL counts rows from the bottom.
    EXPECT_THAT(typing.at(0, 0), isNear({255, 0, 0}));
    EXPECT_THAT(typing.at(1279, 719), isNear({0, 0, 255}));
    EXPECT_THAT(typing.at(800, 310), isNear({255, 255, 255}));
    EXPECT_GT(typing.count({0, 0, 0}, {108, 285, 200, 57}), 100);
    EXPECT_THAT(probe.shot("after.png").at(800, 310), isNear({255, 0, 0}));
}

TEST_F(GameScreen, AnotherThreadsMessageBoxWorksWhileTheUiThreadWaitsForIt) {
    Events events;
    events.touch("down", 2, 10, 10).then("key back").wait(50).then("shot box.png").touch("up", 2, 10, 10);
    play(events.wait(1).then("dialog cancel").wait(50).then("shot after.png"), "request");
    // The finger is lifted while the box is open, but its release is reported only after the
    // answer, since the UI thread is waiting until then.
    EXPECT_THAT(reportsOf(probe), ElementsAre("answer 0", "released 2"));
    EXPECT_THAT(probe.shot("box.png").at(340, 360), isNear({36, 42, 54}));
    // The red picture behind the box is dimmed to 45 percent: 255 becomes 115.
    EXPECT_THAT(probe.shot("box.png").at(10, 10), isNear({115, 0, 0}));
    EXPECT_THAT(probe.shot("after.png").at(340, 300), isNear({255, 0, 0}));

    play(Events().then("key back").wait(1), "request");
    EXPECT_THAT(reportsOf(probe), ElementsAre("answer 1")) << "nobody answers";

    // The quit comes long before the answer would. The box has to close by itself, or the waiting
    // thread would keep the program from ending.
    EXPECT_EQ(probe.run("0 key back\n10 quit\n900000 dialog ok", {"request"}), 0);
    EXPECT_THAT(reportsOf(probe), ElementsAre("answer 0")) << "the end closes the box";
}

TEST_F(GameScreen, ARenderThreadDrawsWithWhatTheUiThreadUploads) {
    play(Events().then("key back").then("shot loading.png"), "loading");
    EXPECT_THAT(reportsOf(probe), ElementsAre("texture is shared: 1", "context is back: 1"));
    EXPECT_THAT(probe.shot("loading.png").at(10, 10), isNear({0, 255, 0}));
}

TEST_F(GameScreen, OpenAlIsRecordedAndNeedsNoHardware) {
    play(Events().wait(600), "sound");
    auto const sounds = probe.audio().sounds();
    ASSERT_EQ(sounds.size(), 1u);
    // The sound's pitch is measured in the recorded file, so this runs on a machine without any
    // sound device.
    EXPECT_NEAR(sounds[0].pitch(), 441, 1);
    EXPECT_GT(sounds[0].duration(), 0.3);

    // Without a file to record to, the probe has to report the lack of an output instead of
    // failing.
    probe.setVariable("OSP_AUDIO_OUT", std::nullopt);
    play(Events(), "sound");
    EXPECT_THAT(reportsOf(probe), ElementsAre(testing::HasSubstr("No Output")));
}
