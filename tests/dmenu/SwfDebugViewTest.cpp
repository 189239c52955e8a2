/*
 * Drives a debug view of Flash movies by keys, bars and text commands, and checks captured
 * pictures as well as the state of its controller. The fixture shows two movies whose colours and
 * sizes let a red box tell the current frame and a count of blue pixels the scale. Buttons are
 * found by walking the focus along a bar, so each choice starts where the last one has ended.
 */
#include "game/swfview/SwfDebugView.h"
#include "font3/FontLibrary.h"
#include "swf/FlashInstance.h"
#include "tests/dmenu/MenuStage.h"
#include "tests/support/log/LogCapture.h"

namespace {

using namespace dmenu;

constexpr gfx::Argb red = 0xFFFF0000;
constexpr gfx::Argb blue = 0xFF0000FF;
constexpr gfx::Argb grey = 0xFF888888;

/// Two movies. In the first, "cart", a red box moves ten pixels to the right in each of ten frames.
class MovieDebugView : public MenuStage {
protected:
    MovieDebugView() : MenuStage(800, 400) {
        builder::MovieBuilder other("other", 1600, 100);
        other.root().place(other.rectangle({0, 0, 1600, 100}, {.color = blue}));
        others = show(other);

        builder::MovieBuilder cart("cart", 100, 100, 10);
        // One movie frame lasts one frame of the stage, so a test can count the one by the other.
        cart.root().framesPerSecond(1 / frameSeconds).label(7, "far");
        cart.root().place(cart.rectangle({0, 80, 10, 10}, {.color = red})).tween(9, {.x = 90});
        cart.root().place(cart.clip("wheel", 3));
        cart.root().place(cart.text("title", "Cart"), {.x = 20, .y = 40});
        carts = show(cart);
    }

    void toggle() const { strike({swf::SwfDebugView::toggleKey, swf::SwfDebugView::toggleModifierKey}); }

    /// Walks along the bar that has the focus, to the item with this label, and confirms it.
    void choose(std::string_view label) const {
        // The limit turns a label that isn't there into a failure instead of an endless walk.
        for (int step = 0; step < 60; ++step) {
            DebugMenuItem const* const item = view->getFocusedMenu()->getFocusedItem();
            if (item && item->getText() == label) {
                return strike({KeyConfirm});
            }
            strike({KeyRight});
        }
        ADD_FAILURE() << "no item reads " << label;
    }

    support::Picture render() const {
        screen.nextFrame();
        view->render();
        return screen.capture();
    }

    /// The movie is 400 pixels square, in the middle of the screen.
    int frameOnScreen() const {
        support::Picture const picture = render();
        // At four times its size the box is 40 wide and moves 40 a frame, starting at x 200. On
        // frame 3 it spans 320 to 360, and its centre gives 140 / 40 = 3.5, which the cast cuts to
        // 3. Without red there is no centre, hence -1.
        auto const box = picture.centerOf(rgb(red), {0, 300, 800, 100});
        return box ? static_cast<int>((box->x - 200) / 40) : -1;
    }

    support::LogCapture log;
    std::unique_ptr<swf::FlashRef> others;
    std::unique_ptr<swf::FlashRef> carts;
    // Declared last, so the view is destroyed before the movies and the log.
    cstl::ScopedSingleton<swf::SwfDebugView> view;
};

TEST_F(MovieDebugView, KeysStepThroughTheFirstMovie) {
    EXPECT_EQ(frameOnScreen(), -1);
    toggle();
    EXPECT_EQ(frameOnScreen(), 0);

    // The long arrows go five frames but stop at the end: from 6 they reach 9 and not 11.
    for (auto const& [button, frame] : {std::pair{">", 1}, {"-->", 6}, {"-->", 9}, {"<", 8}, {"<--", 3}}) {
        choose(button);
        EXPECT_EQ(frameOnScreen(), frame) << button;
    }
    // The label counts from one, so frame 3 reads as 4.
    choose("4 / 10");
    strike({KeyConfirm});
    EXPECT_EQ(frameOnScreen(), 7) << "the frame that has a name";

    choose("Play");
    runFrames(20);
    EXPECT_EQ(frameOnScreen(), 9);
    // The fixture's own movie is still on its first frame, as the view plays a separate instance.
    EXPECT_EQ(carts->getFlashInstance()->currentFrame(), 0u);

    choose("<root movie>");
    strike({KeyDown});
    strike({KeyConfirm});
    EXPECT_STREQ(view->getController()->path(), "/wheel");
    toggle();
    EXPECT_EQ(frameOnScreen(), -1);
}

TEST_F(MovieDebugView, LoopsWithinTheRangeAtTheChosenSpeed) {
    toggle();
    choose("Range");
    strike({KeyNextMenu});
    // In this bar the button moves the start of the range, from 0 to 5.
    choose("-->");
    view->onCommand("cmd:speed:0.500000");
    view->onCommand("cmd:loop");
    std::map<uint32_t, int> visits;
    for (int frame = 0; frame < 40; ++frame) {
        runFrames();
        ++visits[view->getController()->currentFrame()];
    }
    EXPECT_EQ(visits.begin()->first, 5u);
    EXPECT_EQ(visits.rbegin()->first, 9u);
    // At half speed 40 stage frames make 20 movie frames. The range from 5 to 9 has five, so it is
    // played four times with two stage frames on each, which makes about 8 visits.
    EXPECT_NEAR(visits[7], 8, 2);

    view->onCommand("cmd:pause");
    uint32_t const held = view->getController()->currentFrame();
    runFrames(5);
    // A pause holds the frame while the controller still counts as playing; only the stop below
    // ends that.
    EXPECT_TRUE(view->getController()->isPlaying());
    EXPECT_EQ(view->getController()->currentFrame(), held);
    view->onCommand("cmd:stopall");
    EXPECT_FALSE(view->getController()->isPlaying());
}

TEST_F(MovieDebugView, ShowsThePreviewAsItsSettingsSayAndLeavesTheFontsAlone) {
    gfx::rhw::Viewport const fontViewport = fonts->getViewport();
    toggle();
    view->onCommand("cmd:swf:other");
    support::Picture const fitted = render();
    // Fitting 1600 pixels into 800 halves the movie, so its height of 100 becomes 50. At its own
    // size, further down, the screen cuts the width to 800 and the height stays 100.
    EXPECT_EQ(fitted.count(rgb(blue), fitted.area()), 800 * 50);
    EXPECT_THAT(fitted.at(5, 390), is(grey));
    EXPECT_EQ(fonts->getViewport(), fontViewport);

    view->onCommand("cmd:scale");
    view->onCommand("cmd:backgr");
    support::Picture const ownSize = render();
    EXPECT_EQ(ownSize.count(rgb(blue), ownSize.area()), 800 * 100);
    EXPECT_THAT(ownSize.at(5, 390), is(grey));
    EXPECT_THAT(ownSize.at(25, 390), is(gfx::opaqueBlack));

    view->onCommand("cmd:info");
    view->onCommand("cmd:info");
    support::Picture const status = render();
    EXPECT_EQ(status.count(rgb(blue), status.area()), 0);
    EXPECT_GT(status.count(rgb(gfx::opaqueWhite), {20, 42, 400, 12}, 100), 20);
}

TEST_F(MovieDebugView, IsEmptyAfterAMissingMovieOrAMapChange) {
    toggle();
    view->onCommand("cmd:text:title");
    view->onCommand("cmd:swf:missing");
    // No movie is loaded now, so these commands and the button after them have nothing to act on
    // and must do no harm.
    for (char const* const command :
         {"cmd:play", "cmd:stopall", "cmd:movie:/", "cmd:text:title", "cmd:resetloop"}) {
        view->onCommand(command);
    }
    choose(">");
    EXPECT_EQ(view->getPreview(), nullptr);

    choose("Refresh");
    EXPECT_EQ(frameOnScreen(), 0);
    gprj::HDL_MAP_INIT::callOnMapStarting();
    gprj::HDL_MAP_INIT::callOnMapStopping();
    EXPECT_EQ(view->getController(), nullptr);
    EXPECT_EQ(frameOnScreen(), -1);
}

} // namespace
