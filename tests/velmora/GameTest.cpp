/*
 * Runs the game inside the test's process and checks what it leaves behind, allocates, draws and
 * passes on to scripts. A test first prepares data files, environment variables or the command
 * line, then calls run, whose callback gets the frame's number and answers whether to go on.
 * Listeners without captures share static variables with their test.
 */
#include "crt/ComponentHolder.h"
#include "datamng/LoadFile.h"
#include "game/dbg/CheatInput.h"
#include "game/gm/Application.h"
#include "game/gm/FrameEvents.h"
#include "game/reloader/ScriptReloader.h"
#include "gfx/tex/Texture.h"
#include "gmp/Handlers.h"
#include "lua/system/System.h"
#include "luax/InteropManager.h"
#include "rend/FastHUDRenderer.h"
#include "shell/Main.h"
#include "tests/support/in_process_game/InProcessGame.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tests/support/memory/PoolBalance.h"
#include "tests/support/picture/Picture.h"
#include "tools/builder/gfx/TextureBuilder.h"

#include <GLES2/gl2.h>
#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::Not;

using Game = support::InProcessGame;

TEST_F(Game, LeavesNoBlockAndNoComponentBehind) {
    // Components may be alive before any run, so this count is the baseline, and the last check
    // asks for the same number instead of zero.
    int const coreComponents = crt::detail::ComponentHolderBase::reportLiveComponents();
    auto const restartOnce = [](int frame) {
        // True in frame 2 alone and false again from frame 3, so each run has one script restart
        // and then some frames with the restarted scripts before frame 5 ends it.
        gm::getApp()->setScriptRestartRequested(frame == 2);
        return frame < 5;
    };
    // The first run lets static objects grow to their size; they give that back only when the process ends.
    run(restartOnce);
    support::PoolBalance balance;
    EXPECT_EQ(run(restartOnce), 0);
    size_t const liveBlocks = balance.liveBlocks();
    EXPECT_EQ(liveBlocks, 0u) << balance.report();
    EXPECT_EQ(crt::detail::ComponentHolderBase::reportLiveComponents(), coreComponents);
}

TEST_F(Game, ASteadyFrameAllocatesNothing) {
    constexpr int warmUpFrames = 10;
    folder.writeData("scripts/startup.lua", "");
    support::AllocationCounter allocations;
    run([&](int frame) {
        // What frames 0 to 9 allocate isn't counted: the count starts anew in frame 10 and is read
        // in frame 20.
        if (frame == warmUpFrames) {
            allocations.reset();
        } else if (frame == 2 * warmUpFrames) {
            EXPECT_EQ(allocations.count(), 0u) << allocations.report();
        }
        return frame < 2 * warmUpFrames;
    });
}

TEST_F(Game, TheFrameAfterAReturnFromTheBackgroundTakesNoTime) {
    static std::string frames;
    frames.clear();
    auto const noteAbsence = [] { frames += "|"; };
    crt::ext::main::becomeBackgroundEvent.connect(noteAbsence);
    folder.writeData("events.txt", "1 background\n50 foreground\n");
    setenv("OSP_EVENTS", folder.dataPath("events.txt").c_str(), 1);
    run([](int frame) {
        if (frame == 0) {
            vfx::TimerEvent::instance()->connect([](float elapsed) { frames += elapsed == 0 ? '0' : '+'; });
        }
        // The bar counts too: at "|0+" there are three characters and the answer is false. The
        // fourth that the test expects is noted after that last answer.
        return frames.find('|') == frames.npos || frames.size() - frames.find('|') < 3;
    });
    // This event isn't made anew for each run, so the listener would go on noting in later tests.
    crt::ext::main::becomeBackgroundEvent.disconnect(noteAbsence);
    EXPECT_THAT(frames, testing::EndsWith("|0++"));
}

TEST_F(Game, ShowsTheSamePictureAfterTheBackground) {
    static datamng::ExtPtr<gfx::tex::Texture> texture;
    // One texel wide and two high, opaque red above opaque blue; the checks at y = 10 and y = 90
    // lie well away from the middle, where they meet.
    builder::TextureBuilder("flag", builder::Texels::fromArgb(1, 2, {0xFFFF0000, 0xFF0000FF}))
        .writeTo(folder.dataPath());
    folder.writeData("scripts/startup.lua", "");
    std::string const before = folder.dataPath("before.png");
    std::string const after = folder.dataPath("after.png");
    folder.writeData("events.txt", "20 shot " + before + "\n21 background\n22 foreground\n60 shot " + after +
                                       "\n61 quit\n");
    setenv("OSP_EVENTS", folder.dataPath("events.txt").c_str(), 1);

    auto const drawFlag = [](cam::Camera*) {
        rend::FastHUDRenderer::Vertex const corners[] = {
            {0, 0, 0, 0}, {50, 0, 1, 0}, {50, 100, 1, 1}, {0, 100, 0, 1}};
        rend::FastHUDRenderer::instance()->drawScreenTriangles(corners, 4, gfx::opaqueWhite, texture.get(),
                                                               0);
        rend::FastHUDRenderer::instance()->flush();
    };
    run([&](int frame) {
        if (frame == 0) {
            texture = datamng::loadFile<gfx::tex::Texture>("Textures/flag.tex");
            gm::RenderEvent::instance()->connect(drawFlag);
            // The static pointer would otherwise hold the texture beyond the end of the game.
            vfx::TermEvent::instance()->connect([](int) { texture.reset(); });
        }
        return true;
    });

    auto const picture = support::Picture::load(before);
    EXPECT_THAT(picture.at(10, 10), support::isNear({255, 0, 0}));
    EXPECT_THAT(picture.at(10, 90), support::isNear({0, 0, 255}));
    EXPECT_EQ(support::Picture::load(after).countDifferences(picture, picture.area(), 0), 0);
}

TEST_F(Game, AFailedStepEndsItWithoutScriptOrFrame) {
    // The host refuses to start twice.
    ASSERT_TRUE(lua::system::init("/scripts", lua::defaultHeapBytes));
    // No frame may run: the callback would add a failure, and the comma then makes its answer
    // false.
    EXPECT_NE(run([](int) { return ADD_FAILURE(), false; }), 0);
    EXPECT_THAT(output.text(), HasSubstr("start-up step failed: Lua host"));
    EXPECT_THAT(output.text(), Not(HasSubstr("has started")));
    EXPECT_EQ(gm::RenderEvent::instance(), nullptr);

    EXPECT_NE(lua::system::state(), nullptr) << "the list has stopped what it did not start";
    // The test started this host, so the test stops it; otherwise the next run in this process
    // would fail at the same step.
    lua::system::term();
}

TEST_F(Game, WidthAndHeightActOnlyTogether) {
    std::pair<char const*, std::vector<GLint>> const cases[] = {
        {"velmora -WIDTH 320 -height 240", {0, 0, 320, 240}},
        {"velmora -width 320", {0, 0, 200, 100}},
        {"velmora -width many -height 240", {0, 0, 200, 100}},
    };
    for (auto const& [commandLine, expected] : cases) {
        crt::detail::setCommandLine(commandLine);
        std::vector<GLint> viewport(4);
        run([&](int frame) {
            glGetIntegerv(GL_VIEWPORT, viewport.data());
            return frame < 1;
        });
        EXPECT_EQ(viewport, expected) << commandLine;
    }
}

TEST_F(Game, TheCheatKeyCallsItsListenerOncePerPressUntilARestart) {
    folder.writeData(
        "scripts/startup.lua",
        "listener = { presses = 0, onCheatPressed = function(self) self.presses = self.presses + 1 end }");
    // Looks the table up anew each time, as a restart puts a new one in its place.
    auto const presses = [] {
        return luax::InteropManager::getGlobal("listener").toTable().get("presses").toFloat();
    };
    run([&](int frame) {
        dbg::CheatInput& cheats = *dbg::CheatInput::instance();
        if (frame == 0) {
            cheats.registerListener(luax::InteropManager::getGlobal("listener"));
            EXPECT_FALSE(cheats.onKeyValue(1));
            cheats.setEnabled(true);
            gm::getApp()->setScriptRestartRequested(true);
        }
        for (float value : {1.0f, 1.0f, 0.0f, 0.5f, -1.0f}) {
            cheats.onKeyValue(value);
        }
        // In frame 0 the five values make two calls, since a key that stays down isn't pressed
        // again. Frame 1 comes after the restart: the script has made a new table, which nobody
        // has registered, so its count stays 0.
        EXPECT_EQ(presses(), frame == 0 ? 2 : 0);
        return frame == 0;
    });
}
