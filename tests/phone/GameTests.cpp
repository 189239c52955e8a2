/*
 * Runs the game as a process of its own and judges it from outside, by exit code, output, log,
 * screenshots and what a Python peer was sent. Servers, scripts, settings and assets have to be in
 * place before the game starts. Runs within one test share one GameRun, so files and stored
 * properties of an earlier run are still there in a later one.
 */
#include "tests/support/assets/SliderAsset.h"
#include "tests/support/game/GameRun.h"
#include "tests/support/links/ClosedPort.h"
#include "tests/support/movies/MovieStage.h"
#include "tests/support/python_peer/PythonPeer.h"
#include "tools/builder/language/LanguageTable.h"

#include <csignal>
#include <sys/resource.h>

namespace {

using support::isNear;
using testing::HasSubstr;
using testing::Not;

// Ending by a signal counts as 128 plus its number, as in shells; with SIGABRT as 6 that makes
// 134.
constexpr int aborted = 128 + SIGABRT;
constexpr char const* notSent = "couldn't send crashLog to server";
constexpr char const* dialog = "message box \"Connection lost\"";

/// The real game with a plain start-up script, so that the crash hook stays in place.
class Phone : public testing::Test {
protected:
    // Child processes inherit the limit, so runs that abort on purpose leave no core files.
    Phone() {
        rlimit const noCoreFiles = {};
        setrlimit(RLIMIT_CORE, &noCoreFiles);
    }

    int run(std::string const& script, std::string const& events = "0 quit") {
        game.writeData("scripts/startup.lua", script);
        return game.run(events);
    }

    void setReportServer(uint16_t port) {
        game.writeData("autoexec.gm",
                       "Set BugReportServer \"127.0.0.1\"\nSet BugReportPort " + std::to_string(port));
    }

    support::GameRun game;
};

TEST_F(Phone, ARuntimeErrorSendsOneReportAndEndsTheProcess) {
    support::PythonPeer server("tests/phone/report_server.py");
    setReportServer(server.readPort());
    // The hook ends the process before pcall can return, so "went on" must not be printed. Called
    // through pcall, error adds no script position, and field 2 holds the bare text. Field 3
    // appears once a GUID is stored; that case stands last because the property would stay for
    // later runs.
    std::pair<char const*, char const*> const cases[] = {
        {"pcall(error, 'caught') print('went on')", "2=caught"},
        {"pcall(error, 42)", "2=42"},
        {"coroutine.resume(coroutine.create(function() error({}) end))", "2=error value of type table"},
        {"propertyStorage.StorageManager.instance():setProperty('GUID', 'mage') pcall(error, 'x')",
         "2=x 3=mage"},
    };
    for (auto const& [script, fields] : cases) {
        ASSERT_EQ(run(script), aborted) << game.output();
        // A second report from one case would be read as the next one's line and fail there.
        EXPECT_EQ(server.readLine(),
                  std::string("/BugReport recent ") + fields + " 4=PCEmulator 7=PCEmulator 8=PCEmulator");
        EXPECT_THAT(game.output(), Not(testing::AnyOf(HasSubstr("went on"), HasSubstr(notSent))));
    }
}

TEST_F(Phone, ACallThatNeverGetsThroughDoesNotHoldUpTheReport) {
    support::PythonPeer server("tests/phone/report_server.py");
    setReportServer(server.readPort());
    support::ClosedPort const port;
    // Level 0 keeps the script position out of the message, so field 2 is just "late", even with
    // the call to the closed port begun right before.
    EXPECT_EQ(run("net.proto.Service:new('127.0.0.1', " + std::to_string(port.number()) +
                      ", 'game'):rpcProcCallAsync(nil, 'x') error('late', 0)",
                  "0 dialog cancel"),
              aborted);
    EXPECT_THAT(server.readLine(), HasSubstr("2=late"));
}

TEST_F(Phone, WithoutAReportServerItEndsWithTheErrorInTheLog) {
    // Comes before setReportServer(), whose file would stay for this run too. With no server set
    // no dialog appears; with a port that refuses, it does, and the event cancels it.
    EXPECT_EQ(run("local sum = nothing + 1"), aborted);
    EXPECT_THAT(game.output(), testing::AllOf(HasSubstr(notSent), Not(HasSubstr(dialog))));
    EXPECT_THAT(support::readSourceFile(game.dataPath("velmora.log")), HasSubstr("global 'nothing'"));

    support::ClosedPort const port;
    setReportServer(port.number());
    EXPECT_EQ(run("error('late')", "0 dialog cancel"), aborted);
    EXPECT_THAT(game.output(), testing::AllOf(HasSubstr("late"), HasSubstr(dialog), HasSubstr(notSent)));
}

TEST_F(Phone, AReportServerThatNeverAnswersIsGivenUp) {
    support::ClosedPort const silent;
    // Listening without accepting lets the system complete the connection while the request gets
    // no reply. A closed port refuses at once; here the game itself has to stop waiting.
    ASSERT_TRUE(net::core::socketApi::listen(silent.socket(), 8));
    setReportServer(silent.number());
    EXPECT_EQ(run("error('late')", "0 dialog cancel"), aborted);
    EXPECT_THAT(game.output(), HasSubstr(notSent));
}

TEST_F(Phone, SyntaxErrorsAndErrorsAfterARestartAreNoCrash) {
    // loadstring returns nil for bad text and raises nothing. The first pass stores the property
    // and restarts; the second finds it, gets past the caught error and ends with 0. Without
    // events, the end is left to the script.
    EXPECT_EQ(run(R"(
        assert(not loadstring("not Lua"))
        local storage = propertyStorage.StorageManager.instance()
        if storage:getProperty("restarted") then
            pcall(error, "caught")
            terminate.terminate()
        else
            storage:setProperty("restarted", "yes")
            terminate.restartScripts()
        end)",
                  ""),
              0)
        << game.output();

    // With no report server set, an attempt to send would leave the notSent line, as it does for a
    // script error.
    EXPECT_EQ(run("bugReport.crashCpp()"), aborted);
    EXPECT_THAT(game.output(), Not(HasSubstr(notSent)));
}

TEST_F(Phone, APropertyAndItsRemovalSurviveAKill) {
    game.writeData("scripts/startup.lua", R"(
        local storage = propertyStorage.StorageManager.instance()
        storage:setProperty("kept", "Волшебник")
        storage:setProperty("removed", "soon")
        storage:setProperty("removed", nil)
        print("all stored"))");
    support::Process& process = game.start("");
    // Printed after the last setProperty, so all three calls have returned by then. SIGKILL can't
    // be caught and leaves no chance to save on the way out.
    ASSERT_TRUE(game.waitForOutput("all stored"));
    process.kill(SIGKILL);
    process.wait();

    EXPECT_TRUE(game.runScriptText(R"(test.case("they are as they were left", function()
        local storage = propertyStorage.StorageManager.instance()
        test.equal(storage:getProperty("kept"), "Волшебник")
        test.isNil(storage:getProperty("removed"))
    end))"));
}

TEST_F(Phone, ADownloadShadowsTheDataUntilTheCacheIsCleared) {
    support::PythonPeer server("tests/services/rpc_server.py");
    game.setParameter("port", server.readPort());
    game.writeData("news.txt", "shipped");
    // look() pairs the content with whether the file is cached. The loader works asynchronously,
    // so the script waits for its callback before it expects the download.
    EXPECT_TRUE(game.runScriptText(R"(test.case("download", function()
        local function look()
            return { utils.getFileContent("/news.txt"):asString(), cache.CacheDriverHolder.instance():isInCache("news.txt") }
        end
        test.equal(look(), { "shipped", false })
        local isDone
        local loader = net.http.FileLoader.new_local("127.0.0.1", test.parameters.port, "files")
        loader:loadAndSaveAsync("news.txt", luax.Object(function() isDone = true end), 0)
        test.waitUntil(function() return isDone end)
        test.equal(look(), { "downloaded = [[/files/news.txt]]", true })
        cache.clearCache()
        test.equal(look(), { "shipped", false })
    end))"));
}

TEST_F(Phone, NotificationsAreSetInTheBackgroundAndCancelledOnReturn) {
    builder::LanguageTable table("English");
    table.add("Come back to game, please...", "请回到游戏");
    game.writeData("language/English/common.tbl", table.build());
    game.writeData("scripts/startup.lua", R"(
        local notifications = notify.GameNotify.instance()
        notifications:setComeBackTime(1)
        notifications:setTimeToManaRestore(0)
        notifications:setTimeToTournamentTimeout(3600))");
    // start() leaves the game running, as these events don't quit it. The Chinese text proves that
    // the message went through the language table, and a mana time of 0 brings no message.
    game.start("0 background");
    EXPECT_TRUE(game.waitForOutput("请回到游戏"));
    EXPECT_THAT(game.output(), Not(HasSubstr("is restored")));

    ASSERT_EQ(
        run("notify.GameNotify.instance():setTimeToManaRestore(600)", "0 background\n10 foreground\n20 quit"),
        0);
    std::string const output = game.output();
    size_t const set = output.find("Notification alarm set");
    // Searching only from here on proves that the removal came after the setting. Without this
    // check, substr would throw when nothing was found.
    ASSERT_NE(set, output.npos);
    EXPECT_THAT(output.substr(set), HasSubstr("Notification alarm removed"));
}

TEST_F(Phone, TheLanguageTablesOfAScriptGoWithItsLuaState) {
    builder::LanguageTable shop("English");
    shop.add("buy", "Purchase");
    game.writeData("language/English/shop.tbl", shop.build());
    // The script runs twice. At first HasRun isn't 1: it loads the table, reads "Purchase" and
    // restarts, and the error line is reached only if the restart fails. The second time the
    // opening check must see the bare key again, while the option has survived and skips the
    // branch.
    EXPECT_TRUE(game.runScriptText(R"(
        local function translate(key)
            local translator = gprj.DefaultStringTranslator:new_local()
            translator:appendLoc(key)
            return utils.utf16Toutf8(translator:getText())
        end

        test.case("a restart forgets them", function()
            local settings = ovss.ConfigHelper
            test.equal(translate("buy"), "buy")
            if settings.getOptionIntValue("HasRun") ~= 1 then
                settings.writeIntOption("HasRun", 1)
                gprj.LANGUAGE_IO.LoadTbl("shop.tbl")
                test.equal(translate("buy"), "Purchase")
                terminate.restartScripts()
                test.waitFrames(1)
                error("the state was not restarted")
            end
        end))"));
}

TEST_F(Phone, AvatarsShowInAMovieAndIconsComeBackAfterTheBackground) {
    game.writeData("assets/slider", support::sliderAsset("assets/slider"));
    builder::MovieBuilder card("card", 640, 360);
    for (auto const& [name, x] : {std::pair("portrait", 300.0f), {"icon", 480.0f}}) {
        builder::Clip& clip = card.replaceableClip(name);
        clip.place(card.rectangle({0, 0, 150, 150}));
        card.root().place(clip, {.x = x, .y = 180});
    }
    card.root().place(card.text("caption", "x"), {.x = 10, .y = 10});
    card.writeTo(game.dataPath());

    ASSERT_TRUE(game.runScript("tests/phone/Avatars.lua", support::Events()
                                                              .idle(500)
                                                              .then("shot before.png")
                                                              .wait(50)
                                                              .then("background")
                                                              .wait(50)
                                                              .then("foreground")
                                                              .idle(500)
                                                              .then("shot after.png")
                                                              .wait(600'000)
                                                              .thenQuit()));
    support::Picture const before = game.shot("before.png");
    // The block stands above the middle of the portrait.
    EXPECT_THAT(before.at(375, 222), isNear({255, 0, 0}));
    // The portrait is 150 wide and placed at (300, 180), so 375 is its middle column and 288 lies
    // 108 down, below the block.
    EXPECT_THAT(before.at(375, 288), isNear({0, 0, 255}));

    for (char const* name : {"before.png", "after.png"}) {
        support::Picture const picture = game.shot(name);
        EXPECT_THAT(picture.at(480 + 121, 180 + 31), isNear({200, 50, 0})) << name;
        // The test view lies between 20 and 40 percent of the screen.
        EXPECT_THAT(picture.at(192, 92), isNear({255, 0, 0})) << name;
        EXPECT_THAT(picture.at(192, 130), isNear({0, 255, 0})) << name;
    }
}

} // namespace
