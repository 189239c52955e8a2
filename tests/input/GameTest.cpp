/*
 * Runs the whole game on prepared data and checks how it handles input. The input is either an
 * event file, whose lines hold a time and an action, or real mouse and key actions in a window on
 * a virtual desktop. Results come back as printed output, as pictures that the game saves, or from
 * checks in a Lua script that it runs. Movies, textures, tables and scripts therefore have to be
 * written before the game starts. One test needs no game and computes the place of a keyboard's
 * text field.
 */
#include "game/input/TizenExtScreenKeyboardDevice.h"
#include "tests/support/game/GameRun.h"
#include "tests/support/program/VirtualDesktop.h"
#include "tools/builder/gfx/TextureBuilder.h"
#include "tools/builder/language/LanguageTable.h"
#include "tools/builder/swf/MovieBuilder.h"

#include <gmock/gmock.h>

#include <sstream>

namespace {

using support::isNear;

/// An event file in which each line has a frame of its own.
std::string oneAfterAnother(std::vector<std::string> const& lines) {
    std::string events;
    int time = 100;
    for (std::string const& line : lines) {
        // The time goes up before it is written, so the first line gets 105 and the second 110.
        events += std::to_string(time += 5) + " " + line + "\n";
    }
    return events;
}

// Calls itself once for each copy, so count is also the depth of the calls. Zero or less gives an
// empty text.
std::string repeated(std::string const& text, int count) {
    return count > 0 ? text + repeated(text, count - 1) : "";
}

/// The real game, whose screen is 640 by 360, with a movie that has a button from (100, 100) to (300, 200).
class InputInTheGame : public testing::Test {
protected:
    InputInTheGame() {
        builder::MovieBuilder menu("menu", 640, 360);
        menu.root().place(menu.rectangle({100, 100, 200, 100}, {.name = "playButton", .color = 0xFF00C000}));
        menu.root().place(menu.text("caption", ""));
        // The game member is declared further down, but it is initialised before this body runs.
        menu.writeTo(game.dataPath());
    }

    support::GameRun game;
};

/// One move of a finger, and what scripts/Button.lua hears of it.
struct Step {
    // The action as an event file has it, still without its time.
    char const* event;
    // The same action for the real window.
    char const* xdotool;
    // A drag reports its distance from the press: from x = 150 to 180 is 30. A vertical distance
    // is scaled by the screen's 640 / 360, so the 36 pixels from y = 150 to 186 become 64. A
    // release at (180, 186) is still on the button and gives Up, while one at x = 500 is beyond
    // its edge at 300 and gives a swipe instead.
    std::vector<std::string> calls;
};

// clang-format off
Step const buttonSteps[] = {
    {"touch down 0 150 150", "mousemove --window WINDOW 150 150 mousedown 1",
                                                        {"Enter 0 150 150", "Down 0 150 150", "DragEnter 0 0 0"}},
    {"touch move 0 180 150", "mousemove --window WINDOW 180 150", {"DragX 0 30 0"}},
    {"touch move 0 180 186", "mousemove --window WINDOW 180 186", {"DragY 0 64 0"}},
    {"touch up 0 180 186",   "mouseup 1",               {"Up 0 180 186", "DragLeave 0 0 0", "Leave 0 0 0"}},
    {"touch down 0 120 150", "mousemove --window WINDOW 120 150 mousedown 1",
                                                        {"Enter 0 120 150", "Down 0 120 150", "DragEnter 0 0 0"}},
    {"touch move 0 500 150", "mousemove --window WINDOW 500 150", {"Leave 0 0 0", "DragX 0 380 0"}},
    {"touch up 0 500 150",   "mouseup 1",               {"DragLeave 0 0 0", "SwipeRight 0 0 0"}},
    {"key back",             "key Escape",              {"Reject 0 0 0"}},
};
// clang-format on

class MovieButton : public InputInTheGame {
protected:
    MovieButton() {
        game.writeData("scripts/startup.lua", support::readSourceFile("tests/input/scripts/Button.lua"));
    }

    /// Returns once the button can be clicked.
    support::Process& startOn(support::VirtualDesktop& desktop) {
        // Comes before start, since the game needs the desktop as soon as it opens its window.
        desktop.host(game);
        game.setVariable("OSP_UNPACED", std::nullopt);
        support::Process& process = game.start("");
        // A click before this point would find no button.
        EXPECT_TRUE(game.waitForOutput("the button is drawn")) << game.output();
        // At a width of 640 a point in the window is the same point as in an event file, so both
        // kinds of input can share one list of expected calls.
        EXPECT_EQ(desktop.focusWindow("velmora").width, 640);
        return process;
    }

    void expectAllCalls() const {
        std::vector<std::string> expected;
        for (Step const& step : buttonSteps) {
            expected.insert(expected.end(), step.calls.begin(), step.calls.end());
        }
        // Compares the complete lists, so a missing, an extra or a misplaced call fails.
        EXPECT_EQ(heardCalls(), expected) << game.output();
    }

    std::vector<std::string> heardCalls() const {
        std::vector<std::string> heard;
        std::istringstream lines(game.output());
        for (std::string line; std::getline(lines, line);) {
            if (line.find("lua> input ") != line.npos) {
                // Keeps what follows the last colon: "lua> input 2: Down 0 150 150" becomes "Down
                // 0 150 150".
                heard.push_back(line.substr(line.rfind(": ") + 2));
            }
        }
        return heard;
    }
};

TEST_F(MovieButton, GivesAScriptItsCodesFromAnEventFile) {
    // The game ignores the menu key, which thus stands for a frame's pause.
    std::vector<std::string> lines{"key menu", "key menu"};
    for (Step const& step : buttonSteps) {
        // The pause keeps the calls of one step apart from those of the next.
        lines.insert(lines.end(), {step.event, "key menu"});
    }
    lines.push_back("quit");
    ASSERT_EQ(game.run(oneAfterAnother(lines)), 0) << game.output();
    expectAllCalls();
}

#ifndef __arm__ // The emulated programs have no window.
TEST_F(MovieButton, GivesAScriptItsCodesInARealWindow) {
    support::VirtualDesktop desktop(1000, 700);
    support::Process& process = startOn(desktop);
    size_t callCount = 0;
    for (Step const& step : buttonSteps) {
        desktop.xdotool(step.xdotool);
        // The script numbers its calls from 1, so the running total names the last line that a
        // step must print: 3 after the first step, then 4, 5 and 8. Without this wait, the next
        // action could overtake the game.
        callCount += step.calls.size();
        ASSERT_TRUE(game.waitForOutput("input " + std::to_string(callCount) + ": ")) << game.output();
    }
    desktop.closeWindow();
    EXPECT_EQ(process.wait(), 0);
    expectAllCalls();
}

TEST_F(MovieButton, HearsClicksThatAreShorterThanAFrame) {
    support::VirtualDesktop desktop(1000, 700);
    support::Process& process = startOn(desktop);
    desktop.xdotool("mousemove --window WINDOW 150 150 mousedown 1 mouseup 1 mousedown 1 mouseup 1");
    // A click makes six calls, as the press and the first release in buttonSteps do. The second Up
    // is thus the tenth call, 6 + 4.
    EXPECT_TRUE(game.waitForOutput("input 10: "));
    desktop.closeWindow();
    EXPECT_EQ(process.wait(), 0);
    std::vector<std::string> const calls = heardCalls();
    // Looks at Down and Up alone, because the window may close before the calls after the tenth
    // are printed.
    EXPECT_EQ(std::ranges::count(calls, "Down 0 150 150"), 2) << game.output();
    EXPECT_EQ(std::ranges::count(calls, "Up 0 150 150"), 2) << game.output();
}
#endif

TEST_F(InputInTheGame, FiveOfSixFingersLeaveTrailsThatFade) {
    // A glow that is brightest along the middle, and dies away towards the tail.
    builder::TextureBuilder("glow", builder::Texels::fromArgb(2, 3, {0, 0, 0x40FFFFFF, 0xFFFFFFFF, 0, 0}))
        .writeTo(game.dataPath());
    // Rows 60 pixels apart, from 30 for finger 0 to 330 for finger 5, keep the trails clear of one
    // another.
    auto const rowOf = [](int finger) { return 30 + 60 * finger; };
    std::string events;
    // In each step the six fingers share one time. They are pressed at x = 100 and reach x = 500
    // with the last of 20 moves.
    for (int step = 0; step <= 20; ++step) {
        for (int finger = 0; finger < 6; ++finger) {
            events += std::to_string(100 + step) + (step == 0 ? " touch down " : " touch move ") +
                      std::to_string(finger) + " " + std::to_string(100 + 20 * step) + " " +
                      std::to_string(rowOf(finger)) + "\n";
        }
    }
    // The first picture follows soon after the last move, the second long after it. No finger is
    // lifted in between, so the trails must fade without a release.
    events +=
        "130 key menu\n140 shot drawn.png\n150 key back\n1500 key menu\n1510 key menu\n1520 shot faded.png\n";
    ASSERT_TRUE(game.runScript("tests/input/scripts/Trails.lua", events));

    support::Picture const drawn = game.shot("drawn.png");
    for (int finger = 0; finger < 5; ++finger) {
        // 477 lies just behind the fingers, which stopped at 500, where a trail is bright. The
        // point 25 pixels below the row must stay black, so a trail that grows much wider fails
        // the next check.
        EXPECT_THAT(drawn.at(477, rowOf(finger)), isNear({255, 128, 0}, 30)) << finger;
        EXPECT_THAT(drawn.at(400, rowOf(finger) + 25), isNear({0, 0, 0})) << finger;
    }
    // The sixth finger moved just like the others but must leave nothing.
    EXPECT_THAT(drawn.at(477, rowOf(5)), isNear({0, 0, 0}));
    // Every pixel has to be black again.
    EXPECT_EQ(game.shot("faded.png").count({0, 0, 0}, drawn.area()), 640 * 360);
}

// The script switches trails off until the finger is up, then switches them on again and locks
// what is there. The locked trail must still have a length after 0.6 seconds. Once unlocked and
// told to die fast, it must be gone after 0.1.
TEST_F(InputInTheGame, ALockedTrailStaysUntilItIsUnlockedAndCutShort) {
    ASSERT_TRUE(game.runScriptText(
        R"(
        local game, clock = input.GameInput.instance(), gm_time.Timer.instance()
        game:setTrail(0.1, "Textures/halo.tex", gfx.Color:new_local(1, 1, 1, 1))

        local function lengthAfter(seconds)
            local start = clock:getTime()
            test.waitUntil(function() return clock:getTime() - start > seconds end, "the time to pass")
            return game:getTouchLength(0)
        end

        test.case("trail", function()
            game:enableTrail(true)
            test.waitUntil(function() return game:getTouchLength(0) > 0 end, "the drag")
            -- A trail has no length while its finger rests.
            game:enableTrail(false)
            test.waitUntil(function() return not game:isTouchPressed() end, "the release")
            game:enableTrail(true)
            game:lockTrail()
            test.isTrue(lengthAfter(0.6) > 0)
            game:unlockTrail()
            game:fastDieTrail()
            test.equal(lengthAfter(0.1), 0)
        end))",
        oneAfterAnother({"key menu", "touch down 0 100 180", "touch move 0 200 180", "touch move 0 300 180",
                         "touch move 0 400 180", "touch up 0 400 180"})));
}

TEST_F(InputInTheGame, BothKeyboardsHandNonAsciiTextToTheScript) {
    builder::LanguageTable table("English");
    table.add("firstName", "Zoë: ");
    table.add("secondName", "Юля: ");
    // Long on purpose, to go with the long typed texts below.
    table.add("longName", repeated("n", 600));
    table.add("firstLine", "Юля: привет 😀");
    table.add("secondLine", "ça va");
    game.writeData("language/English/common.tbl", table.build());
    // Each of the two long texts has 800 letters of two bytes in UTF-8, and the 1100 backspaces
    // after them delete across the border between the two. The emoji takes four bytes, so counting
    // bytes or 16-bit units as characters would go wrong.
    ASSERT_TRUE(game.runScript(
        "tests/input/scripts/Keyboards.lua",
        oneAfterAnother({"text añ😀", "text \b€", "shot bytes.png", "key back", "text " + repeated("я", 800),
                         "text " + repeated("ж", 800), "text " + repeated("\b", 1100), "key back",
                         "text привет 😀", "key back", "key menu", "shot line.png", "enter", "text ça va",
                         "key back", "text unheard", "shot hidden.png", "key back"})));
    // The point is on the movie's button, whose colour has a green of 0xC0, or 192, so the button
    // must still be visible while the keyboard is open.
    EXPECT_THAT(game.shot("bytes.png").at(150, 190), isNear({0, 192, 0}));
    // Right of the button, which ends at 300, and at the height of the text field. The field is
    // white here and has to be black in the last picture, when the keyboard is hidden.
    EXPECT_THAT(game.shot("line.png").at(400, 156), isNear({255, 255, 255}));
    EXPECT_THAT(game.shot("line.png").at(150, 190), isNear({0, 192, 0}));
    EXPECT_THAT(game.shot("hidden.png").at(400, 156), isNear({0, 0, 0}));
}

TEST(LineKeyboard, PlacesItsFieldByTheScreensShape) {
    using Keyboard = input::TizenExtScreenKeyboardDevice;
    // The field is 737 of 1280 pixels wide here, about 58 percent, but 653 of 1024, about 64
    // percent, on the narrower shape below. Scaling one result would therefore not give the other.
    EXPECT_EQ(Keyboard::fieldBounds(1280, 720), Tizen::Graphics::Rectangle(108, 285, 737, 57));
    EXPECT_EQ(Keyboard::fieldBounds(1024, 768), Tizen::Graphics::Rectangle(106, 307, 653, 52));
}

// The touch at (320, 270) is 0.5 and 0.75 of a screen of 640 by 360. The script hides the keyboard
// while the finger is still down, so the release comes when the form that received the press is no
// longer there, and must end the touch all the same.
TEST_F(InputInTheGame, ATouchOnAKeyboardsFormReachesTheGameAndEndsAfterTheFormHasGone) {
    ASSERT_TRUE(game.runScriptText(
        R"(
        input.enableKeyboard(true)
        test.case("touch", function()
            local game = input.GameInput.instance()
            test.waitUntil(function() return game:isTouchFront() end, "the press")
            test.equal({ game:getTouchPos().x, game:getTouchPos().y }, { 0.5, 0.75 })
            input.enableKeyboard(false)
            test.waitUntil(function() return not game:isTouchPressed() end, "the release")
        end))",
        oneAfterAnother({"key menu", "touch down 0 320 270", "key menu", "touch up 0 320 270"})));
}

TEST_F(InputInTheGame, AThousandTouchEventsBetweenTwoFramesLoseNoFinger) {
    std::string events = oneAfterAnother({"key menu"});
    auto const touch = [&](char const* phase, int finger) {
        // The same time for every touch event puts them all between two frames.
        events += "200 touch " + std::string(phase) + " " + std::to_string(finger) + " 320 180\n";
    };
    // 32 presses, 960 moves and the 16 releases below make 1008 events.
    for (int finger = 0; finger < 32; ++finger) {
        touch("down", finger);
        for (int move = 0; move < 30; ++move) {
            touch("move", finger);
        }
    }
    for (int finger = 0; finger < 32; finger += 2) {
        touch("up", finger);
    }
    // The first frame must list all the fingers from 0 to 31, even those already released. One
    // frame later the even ones are gone and 1, 3, 5 and so on up to 31 remain.
    ASSERT_TRUE(game.runScriptText(R"(
        local areas = target.Target:new_local()
        areas:addArea(math.Matrix43:new_local(), math.Vector3:new_local(), 0, 0, nil)
        local function listed()
            local ids = {}
            areas:detectHit(luax.Object(function(id) ids[#ids + 1] = id end))
            return ids
        end
        local function everyNth(first, step)
            local ids = {}
            for id = first, 31, step do ids[#ids + 1] = id end
            return ids
        end
        test.case("flood", function()
            test.waitUntil(function() return #listed() > 0 end, "the touches")
            test.equal(listed(), everyNth(0, 1))
            test.waitFrames(1)
            test.equal(listed(), everyNth(1, 2))
        end))",
                                   events));
}

TEST_F(InputInTheGame, TheGateAndARestartSilenceHandlers) {
    // The first command finds a handler for its name and the second does not, which gives one
    // success and one failure to look for in the output.
    game.writeData("debug.gm", "KeySeq back\nKeySeq forth");
    // The script runs twice, and the stored option "Restarted" tells it which run it is in. In the
    // first run the gate is closed, so the handler must not be called although the touch is seen.
    // The restart must open the gate again and hide the keyboard that was shown. The handler then
    // gets its one call and removes itself, so calls stays at 1 and its adapter is no longer
    // valid.
    ASSERT_TRUE(game.runScriptText(
        R"(
        local settings = ovss.ConfigHelper
        local isRestarted = settings.getOptionIntValue("Restarted") == 1
        local calls = 0
        local Handler = class(ui.InputHandler)
        function Handler:processInput()
            calls = calls + 1
            ui.InputProxy.instance():delHandler(self.this)
        end
        handler = Handler()
        ui.InputProxy.instance():addHandler(handler.this)

        test.case("restart", function()
            test.equal(ui.OnScreenKeyboard.instance():visible(), false)
            if not isRestarted then
                ui.OnScreenKeyboard.instance():show()
                gm.ProcessInput.setInputEnabled(false)
                test.waitUntil(function() return input.GameInput.instance():isTouchPressed() end, "the touch")
                test.equal(calls, 0)
                settings.writeIntOption("Restarted", 1)
                terminate.restartScripts()
                test.waitFrames(100)
            end
            test.isTrue(gm.ProcessInput.isInputEnabled())
            test.waitFrames(2)
            test.equal(calls, 1, "the back key that had waited")
            test.equal(ui.InputProxy.getAdapter(handler.this):isValid(), false)
        end))",
        oneAfterAnother({"key menu", "key menu", "key back", "key menu", "touch down 0 9 9"}), {"-dev"}));
    // The number in brackets is the line of the command in debug.gm, so this is "forth", while the
    // check below makes sure that "back" did not fail.
    EXPECT_THAT(game.output(), testing::HasSubstr("/debug.gm(2): command failed"));
    EXPECT_THAT(game.output(), testing::Not(testing::HasSubstr("/debug.gm(1)")));
}

} // namespace
