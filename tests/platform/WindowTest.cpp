/*
 * Runs the probe programs on a virtual desktop, drives them with mouse and keyboard through
 * xdotool, and checks colors on the screen and what the probes reported. Each test hosts the probe
 * before starting it and waits for a first report before it looks for the window. Where whole
 * lists of reports are compared, the process has ended first, so the last ones are included.
 */
#include "tests/platform/Probes.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/program/VirtualDesktop.h"

using support::Rgb;
using testing::ElementsAre;

namespace {

// Polls, because the window draws in its own time: a single look could come before the frame that
// is expected.
bool comesToShow(support::VirtualDesktop const& desktop, int x, int y, Rgb color) {
    return support::waitUntil(
        [&] { return desktop.picture().at(x, y).distanceTo(color) <= support::colorTolerance; });
}

} // namespace

TEST(Window, IsScaledToTheDesktopAndTakesMouseAndKeyboard) {
    support::VirtualDesktop desktop(1000, 712);
    FormProbe probe;
    desktop.host(probe);
    support::Process& process = probe.start("");
    ASSERT_TRUE(probe.waitForOutput("foreground")) << probe.output();
    auto const window = desktop.focusWindow("form_probe");
    // The form is 720 wide, so one pixel of the window stands for two of the form. The point 20,
    // 65 is 40, 130 in the form and, less the 96 above the client area, 40, 34: inside the button
    // Plain, whose background is 200, 0, 0.
    ASSERT_EQ(window.width, 360);
    EXPECT_TRUE(comesToShow(desktop, window.x + 20, window.y + 65, {200, 0, 0}));

    desktop.xdotool("mousemove --window WINDOW 20 65 click 1");
    desktop.xdotool("mousemove --window WINDOW 50 175 click 1 key h i BackSpace Return Escape");
    // The right button puts down finger 1 and leaves it there. 280, 368 is 560, 640 in the client
    // area, so 10, 10 in ManyFingers. The left click then adds finger 0, and its release lifts
    // both.
    desktop.xdotool("mousemove --window WINDOW 280 368 click 3 mousemove --window WINDOW 330 440 click 1");
    // Here a second right click lifts the finger. The one put down next is lifted when the window
    // is hidden, before "background" is reported.
    desktop.xdotool("mousemove --window WINDOW 282 370 click 3 click 3 key Escape");
    desktop.xdotool("click 3 windowunmap --sync WINDOW");
    ASSERT_TRUE(probe.waitForOutput("background"));
    desktop.xdotool("windowmap --sync WINDOW");
    // "foreground" alone is in the output since the start, so the wait asks for the one that
    // follows "background".
    ASSERT_TRUE(probe.waitForOutput("background\nprobe: foreground"));
    desktop.closeWindow();

    EXPECT_EQ(process.wait(), 0) << probe.output();
    EXPECT_THAT(reportsOf(probe),
                ElementsAre("foreground", "action 1", "keypad opened", "text h", "text hi", "text h",
                            "keypad action", "back", "pressed 1 at 10 10", "pressed 0 at 110 154",
                            "released 0 at 110 154", "released 1 at 10 10", "pressed 1 at 14 14",
                            "released 1 at 14 14", "back", "pressed 1 at 14 14", "released 1 at 14 14",
                            "background", "foreground", "terminating"));
}

TEST(Window, LiftsTheMousesFingerWhenItLosesTheFocus) {
    support::VirtualDesktop desktop(1000, 712);
    FormProbe probe;
    desktop.host(probe);
    support::Process& process = probe.start("");
    ASSERT_TRUE(probe.waitForOutput("foreground")) << probe.output();
    desktop.focusWindow("form_probe");
    desktop.xdotool("mousemove --window WINDOW 280 368 mousedown 1 mousemove --window WINDOW 330 440");
    ASSERT_TRUE(probe.waitForOutput("pressed 0"));
    // The focus goes elsewhere while the left button is still down. The finger has to be lifted
    // where it was last, at 110, 154, and the later mouseup must not report a second release.
    desktop.xdotool("windowfocus 1");
    EXPECT_TRUE(probe.waitForOutput("released 0"));
    desktop.xdotool("mousemove 0 0 mouseup 1 windowfocus --sync WINDOW");
    desktop.xdotool("mousemove --window WINDOW 282 370 click 1");
    desktop.closeWindow();

    EXPECT_EQ(process.wait(), 0) << probe.output();
    EXPECT_THAT(reportsOf(probe), ElementsAre("foreground", "pressed 0 at 10 10", "released 0 at 110 154",
                                              "pressed 0 at 14 14", "released 0 at 14 14", "terminating"));
}

TEST(Window, ADisplayThatGoesAwayAndAnotherProgramThatDestroysItCloseIt) {
    // Either the whole display goes away or only the window is destroyed. Both have to end in the
    // normal way, with exit code 0 and the entry that the probe adds while terminating.
    for (bool const isDestroyed : {false, true}) {
        support::VirtualDesktop desktop(1000, 712);
        FormProbe probe;
        desktop.host(probe);
        support::Process& process = probe.start("");
        ASSERT_TRUE(probe.waitForOutput("foreground")) << probe.output();
        desktop.focusWindow("form_probe");
        if (isDestroyed) {
            desktop.xdotool("windowclose WINDOW");
        } else {
            desktop.shutDown();
        }
        EXPECT_EQ(process.wait(), 0) << probe.output();
        EXPECT_THAT(probe.root().read("data/app-registry.ini"), testing::HasSubstr("Ended=yes"));
    }
}

TEST(Window, ShowsTheGlPictureAndLetsTheMouseAnswerAnotherThreadsMessageBox) {
    support::VirtualDesktop desktop(1600, 900);
    support::Program probe("tests/gl_probe");
    desktop.host(probe);
    support::Process& process = probe.start("0 key back", {"request"});
    ASSERT_TRUE(probe.waitForOutput("message box")) << probe.output();
    auto const window = desktop.focusWindow("gl_probe");
    // This color belongs to the message box, which has to appear although the UI thread is blocked
    // by the back key.
    EXPECT_TRUE(comesToShow(desktop, window.x + 340, window.y + 360, {36, 42, 54}));

    desktop.xdotool("mousemove --window WINDOW 640 440 click 1");
    EXPECT_TRUE(probe.waitForOutput("answer 1")) << probe.output();
    // Blue where the box was shows that it is gone and the lower half of the GL picture is visible
    // again.
    EXPECT_TRUE(comesToShow(desktop, window.x + 340, window.y + 400, {0, 0, 255}));
    desktop.closeWindow();
    EXPECT_EQ(process.wait(), 0) << probe.output();
}
