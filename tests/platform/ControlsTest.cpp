/*
 * Tests the user interface from outside, by running a small program with a form full of controls.
 * Each test writes a script of touches, keys and texts, lets the program play it to the end, and
 * compares the actions it reported and the colours in the pictures it took. The coordinates in the
 * scripts and in the pictures belong to the layout of that form, so they have to change together
 * with it. Reports are compared as a complete list, so an unwanted action fails a test just as a
 * missing one does.
 */
#include "tests/platform/Probes.h"

using support::Events;
using support::isNear;
using support::Picture;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

struct Controls : testing::Test {
    /// What the probe reports between coming to the foreground and terminating.
    std::vector<std::string> play(Events const& events) {
        // The script gets its quit at the end, without which the program would not finish. A
        // result other than 0 fails the test and shows what the program printed.
        EXPECT_EQ(probe.run(events.thenQuit()), 0) << probe.output();
        auto reports = reportsOf(probe);
        std::erase(reports, "foreground");
        std::erase(reports, "terminating");
        return reports;
    }

    // The first tap opens the menu, which reports action 10, and the second one chooses: item 0
    // lies at a height of 1030, item 1 at 1120.
    static Events& chooseFromMenu(Events& events, int item) {
        return events.tap(360, 1230).tap(360, 1030 + 90 * item);
    }

    FormProbe probe;
};

} // namespace

TEST_F(Controls, ButtonsActOnlyWhenTheFingerIsLiftedOnThem) {
    Events events;
    events.then("shot rest.png").touch("down", 0, 40, 130).then("shot held.png").touch("up", 0, 40, 130);
    // This press slides off the button before it is lifted, so no second "action 1" may appear.
    events.wait(1).touch("down", 0, 40, 130).touch("move", 0, 240, 130).touch("up", 0, 240, 130);
    events.tap(600, 256).then("shot on.png").tap(100, 256);
    EXPECT_THAT(play(events), ElementsAre("action 1", "action 2", "action 3"));

    Picture const rest = probe.shot("rest.png");
    EXPECT_THAT(rest.at(40, 130), isNear({200, 0, 0}));
    // Counting white pixels shows that some text is there without depending on the exact shape of
    // its letters.
    EXPECT_GT(rest.count({255, 255, 255}, {20, 116, 200, 80}), 100) << "the caption";
    EXPECT_GT(rest.count({255, 255, 255}, {0, 0, 720, 96}), 500) << "the title";
    // The button is darker while it is held: 150 instead of 200.
    EXPECT_THAT(probe.shot("held.png").at(40, 130), isNear({150, 0, 0}));
    EXPECT_EQ(rest.count({0, 200, 0}, {560, 216, 140, 80}), 0);
    EXPECT_GT(probe.shot("on.png").count({0, 200, 0}, {560, 216, 140, 80}), 1000);
}

TEST_F(Controls, CanvasScalesTurnsBlendsAndWrites) {
    play(Events().then("shot form.png"));
    Picture const form = probe.shot("form.png");
    EXPECT_THAT(form.at(58, 1030), isNear({0, 255, 0}));
    EXPECT_THAT(form.at(58, 1060), isNear({0, 0, 255}));
    // Blue at half strength over white: red and green come out at 128, and blue stays at 255.
    EXPECT_THAT(form.at(40, 1110), isNear({128, 128, 255}));
    // In the upright picture green lies above blue. After a quarter turn counter-clockwise the
    // green end is on the left, at 150, and the blue one on the right, at 190.
    EXPECT_THAT(form.at(150, 1050), isNear({0, 255, 0})) << "counter-clockwise, so the tip points left";
    EXPECT_THAT(form.at(190, 1050), isNear({0, 0, 255}));
    EXPECT_GT(form.count({255, 0, 0}, {300, 1040, 80, 30}, 60), 50);
}

TEST_F(Controls, EditFieldTakesTextOnlyWhileItsKeypadIsOpen) {
    Events events;
    // The first text comes before the tap that opens the keypad and is dropped. The backspace
    // removes the whole emoji, although that is two units long.
    events.then("text lost").tap(100, 350).then("text a 😀").then("text \b").then("text é").then("enter");
    // The field holds 100 characters: "a é" is three of them, so 97 of the 200 are taken. The next
    // text changes nothing and is not reported.
    events.then("text " + std::string(200, 'x')).then("text beyond the limit");
    EXPECT_THAT(play(events), ElementsAre("keypad opened", "text a 😀", "text a ", "text a é", "keypad action",
                                          "text a é" + std::string(97, 'x')));
}

TEST_F(Controls, ColorPickerSetsHueOnItsBarAndTheRestInItsField) {
    Events events;
    // The tap on the bar picks green. The finger then goes down in the field and slides out to the
    // left of the screen, but still belongs to the field: its position is limited to the edge, and
    // the corner there is white.
    events.tap(140, 680).touch("down", 0, 190, 430).touch("move", 0, -50, 0).touch("up", 0, -50, 0);
    EXPECT_THAT(play(events), ElementsAre("color 0 255 0", "color 125 250 125", "color 255 255 255"));
}

TEST_F(Controls, DraggingScrollsInsteadOfTapping) {
    Events events;
    // The finger moves far enough to count as a drag, so lifting it presses nothing, and the form
    // has scrolled by the time of the tap that follows.
    events.touch("down", 0, 100, 800).touch("move", 0, 100, 700).touch("up", 0, 100, 300);
    events.then("shot scrolled.png").tap(100, 870);
    // The list is dragged by a finger that goes down and is lifted elsewhere, with no move in
    // between. The lift alone has to scroll it.
    events.tap(400, 420)
        .touch("down", 0, 400, 660)
        .touch("up", 0, 400, 520)
        .tap(400, 660)
        .then("shot list.png");
    EXPECT_THAT(play(events), ElementsAre("action 5", "item 5 is checked"));
    EXPECT_THAT(probe.shot("scrolled.png").at(60, 870), isNear({200, 200, 0}));
    EXPECT_THAT(probe.shot("list.png").at(650, 651), isNear({255, 0, 255}));
}

TEST_F(Controls, ASecondFingerNeedsMultipointAndEachStaysWithItsControl) {
    Events events;
    // Fingers 1 and 2 go down on one control, 3 and 4 on another. Only the second control reports
    // both of its fingers.
    events.touch("down", 1, 390, 736)
        .touch("down", 2, 400, 746)
        .touch("down", 3, 560, 736)
        .touch("down", 4, 570, 746);
    // Finger 3 is lifted over the first control but still reports to its own, whose left edge is
    // at 550: 390 - 550 = -160.
    events.touch("up", 2, 400, 746).touch("up", 3, 390, 736).touch("up", 1, 390, 736);
    EXPECT_THAT(play(events), ElementsAre("pressed 1 at 10 10", "pressed 3 at 10 10", "pressed 4 at 20 20",
                                          "released 3 at -160 10", "released 1 at 10 10"));
}

TEST_F(Controls, MenusAndPopupsTakeAllInputWhileTheyAreShown) {
    Events events;
    // The tap beside the open menu closes it without pressing the button underneath, and the back
    // key closes it without reaching the form. Hence "action 10" appears with neither "action 1"
    // nor "back" after it.
    events.tap(360, 1230).tap(40, 130).tap(360, 1230).then("key back");
    // While the popup is shown, neither the tap beside it nor the back key is reported. The popup
    // is still there for the tap on its button, which gives action 12.
    chooseFromMenu(events, 0).then("shot popup.png").tap(40, 130).then("key back").tap(360, 720);
    events.then("shot closed.png").then("key back");
    // "user event sent" comes before "user event 7" because an event is queued and is delivered
    // only after the handler that sent it has returned.
    EXPECT_THAT(play(events), ElementsAre("action 10", "action 10", "action 10", "action 11", "action 12",
                                          "user event sent", "user event 7", "back"));
    EXPECT_THAT(probe.shot("popup.png").at(130, 700), isNear({0, 128, 64}));
    // What lies behind the popup is dimmed to 45 percent: 200 becomes 90.
    EXPECT_THAT(probe.shot("popup.png").at(40, 130), isNear({90, 0, 0}));
    EXPECT_THAT(probe.shot("closed.png").at(40, 130), isNear({200, 0, 0}));
}

TEST_F(Controls, AFingerThatAMenuOrMessageBoxHasCoveredNoLongerActs) {
    Events menu;
    // Finger 1 rests on the button while another tap opens the menu over it. Its lift gives no
    // action; the fresh tap at the end shows that the button still works.
    menu.touch("down", 1, 40, 130).tap(360, 1230).touch("up", 1, 40, 130).then("key back").tap(40, 130);
    EXPECT_THAT(play(menu), ElementsAre("action 10", "action 1"));

    Events box;
    box.touch("down", 1, 40, 130);
    // The same with a message box, whose item is the second in the menu.
    chooseFromMenu(box, 1).touch("up", 1, 40, 130).wait(1).then("dialog ok");
    EXPECT_THAT(play(box), ElementsAre("action 10", "action 13", "answer 3"));
}

TEST_F(Controls, ARowDoesNotStayPressedOnceItsFingerIsCovered) {
    Events events;
    events.touch("down", 1, 600, 440).then("shot held.png").tap(360, 1230).touch("up", 1, 600, 440);
    play(events.then("key back").then("shot lifted.png"));
    // First make sure that the row was highlighted at all, or the check after it would prove
    // nothing.
    EXPECT_THAT(probe.shot("held.png").at(560, 440), Not(isNear({32, 32, 32})));
    EXPECT_THAT(probe.shot("lifted.png").at(560, 440), isNear({32, 32, 32}));
}

TEST_F(Controls, MessageBoxIsAnsweredByLineTouchKeyOrDefault) {
    struct Case {
        std::vector<std::string> lines;
        char const* answer;
    };
    // Answer 3 is OK and also what comes without any input, 4 is cancel, and 0 means that the
    // program ended first. Where "dialog ok" follows another answer it comes too late: the first
    // one counts.
    Case const cases[] = {
        {{}, "answer 3"},
        {{"dialog ok"}, "answer 3"},
        {{"dialog cancel"}, "answer 4"},
        {{"touch down 0 500 700", "touch up 0 500 700", "dialog ok"}, "answer 4"},
        {{"key back", "dialog ok"}, "answer 4"},
        {{"quit", "dialog ok"}, "answer 0"},
    };
    for (auto const& [lines, answer] : cases) {
        Events events;
        chooseFromMenu(events, 1);
        for (std::string const& line : lines) {
            // The pause gives each line a moment of its own, so that a touch or key is dealt with
            // before the line behind it.
            events.then(line).wait(1);
        }
        EXPECT_THAT(play(events), ElementsAre("action 10", "action 13", answer))
            << testing::PrintToString(lines);
    }
}

TEST_F(Controls, PointAnimationEndsAtItsTarget) {
    play(Events().tap(280, 130).wait(200).then("shot moved.png"));
    // The old place shows the background again, so the control has moved and was not merely drawn
    // twice.
    EXPECT_THAT(probe.shot("moved.png").at(280, 130), isNear({32, 32, 32}));
    EXPECT_THAT(probe.shot("moved.png").at(502, 156), isNear({0, 0, 200}));
}

TEST_F(Controls, AnotherScreenSizeScalesPictureAndTouches) {
    probe.setVariable("OSP_SCREEN", "360x640");
    // The screen is half as wide and high, so the button that is otherwise tapped at 40, 130 is
    // found at 20, 65.
    EXPECT_THAT(play(Events().tap(20, 65).then("shot small.png")), ElementsAre("action 1"));
    EXPECT_EQ(probe.shot("small.png").width(), 360);
    EXPECT_THAT(probe.shot("small.png").at(20, 65), isNear({200, 0, 0}));
}

TEST_F(Controls, BadResourcesAreNamedAndLeftOut) {
    std::pair<char const*, char const*> const cases[] = {
        {"Form\n  Label bounds=1,2,3\n", "Main.form, line 2: malformed value of bounds"},
        {"Form background=#12\n", "Main.form, line 1: malformed value of background"},
        {"Form\n\n  Slider S\n", "Main.form, line 3: unknown kind of control \"Slider\""},
        {"Form\n  Label text=\"open\n", "Main.form, line 2: expected"},
        {"Form\n  Label text=@IDS_NONE\n", "has no text \"IDS_NONE\""},
        {"Form\n  Label image=none.png\n", "res/none.png: file not found"},
        {"Form\n  Label image=strings.ini\n", "res/strings.ini: not a readable PNG file"},
        {"", "Main.form: expected one form or popup"},
    };
    for (auto const& [layout, message] : cases) {
        // Each round overwrites the form in the same folder and starts the program again.
        probe.root().write("res/forms/Main.form", layout);
        // The program must survive the bad resource: it exits normally and still answers the back
        // key, while the tap finds no button.
        EXPECT_THAT(play(Events().tap(40, 130).then("key back")), ElementsAre("back"));
        EXPECT_THAT(probe.output(), HasSubstr(message));
    }
}
