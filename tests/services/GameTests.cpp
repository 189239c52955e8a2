/*
 * Runs the real game against small Python servers, ports that refuse connections and, in one case,
 * a second game. A test starts its peers, hands their ports to the game or writes them into a
 * startup script, and runs the game to its end. It then judges by the exit code, by the script's
 * own checks and by how often a text occurs in the output. A list of timed events stands in for
 * the user and the system: it dismisses dialogs, quits, or sends the game to the background and
 * back. Much of this is about calls that fail, and about who gives up, and when.
 */
#include "tests/support/game/GameRun.h"
#include "tests/support/links/ClosedPort.h"
#include "tests/support/python_peer/PythonPeer.h"

#include <future>

namespace {

namespace socketApi = net::core::socketApi;

constexpr char const* rpcServer = "tests/services/rpc_server.py";
constexpr char const* hostileServer = "tests/services/hostile_server.py";
constexpr char const* dialog = "message box \"Connection lost\": Server connection lost!!!";

/// The real game beside one server.
class Session : public support::GameRun {
public:
    // The server is up and the ports are known before this body runs, so a script finds all three
    // values in test.parameters.
    explicit Session(char const* script, std::vector<std::string> const& arguments = {})
        : _server(script, arguments) {
        addData("tests/services/data");
        setParameter("port", _port);
        setParameter("closedPort", _closedPort.number());
        setParameter("root", root().path());
    }

    uint16_t port() const { return _port; }
    uint16_t closedPort() const { return _closedPort.number(); }

    /// In Lua.
    static std::string service(uint16_t port, std::string const& path) {
        // The result is a Lua expression with the path in single quotes, so the path must contain
        // neither a quote nor a backslash.
        return "net.proto.Service:new('127.0.0.1', " + std::to_string(port) + ", '" + path + "')";
    }

    /// Runs one case, for which `events` is a recorder.
    testing::AssertionResult runCase(std::string const& body, std::string const& eventFile = {}) {
        // The body becomes the inside of a function. The line break before "end" keeps a comment
        // on the body's last line from swallowing it.
        return runScriptText("loadAndImport('recorder.lua')\n"
                             "test.case('the case', function() local events = Recorder()\n" +
                                 body + "\nend)",
                             eventFile);
    }

    size_t count(std::string_view text) const {
        std::string const all = output();
        size_t found = 0;
        // The search goes on one character after each hit, so overlapping hits count too: "aa"
        // occurs twice in "aaa".
        for (size_t at = all.find(text); at != all.npos; at = all.find(text, at + 1)) {
            ++found;
        }
        return found;
    }

private:
    support::PythonPeer _server;
    // Read from the server in the member initialiser, so it has to stay declared below _server.
    uint16_t const _port = _server.readPort();
    support::ClosedPort _closedPort;
};

} // namespace

TEST(Game, CallsItsServerAndDownloads) {
    // The temporary session lives to the end of the full expression, so the server is there for
    // the whole run.
    EXPECT_TRUE(Session(rpcServer).runScript("tests/services/Rpc.lua"));
}

TEST(Game, RestartsItsScriptsWithRequestsUnderWay) {
    EXPECT_TRUE(Session(rpcServer).runScript("tests/services/Restart.lua"));
}

TEST(Game, TellsTheOldScriptsWhatHasComeBeforeARestart) {
    Session game(rpcServer);
    // The first start leaves the file "restarted" behind, and the second one finds it and ends the
    // game. In between, the first answer sends another request and asks for a restart. The answer
    // to that request must still reach the old scripts, and the restart it asks for in turn must
    // not lead to a third start.
    game.writeData("scripts/startup.lua", R"(
        print("STARTED")
        if io.open("restarted") then
            terminate.terminate()
            return
        end
        io.open("restarted", "w"):close()
        local server = )" + game.service(game.port(), "game") +
                                              R"(
        local last = luax.Object(function()
            print("HEARD")
            terminate.restartScripts()
        end)
        server:rpcFuncCallAsync(nil, "echo", luax.Object(function()
            server:rpcFuncCallAsync(nil, "echo", last)
            terminate.restartScripts()
        end)))");
    EXPECT_EQ(game.run(""), 0) << game.output();
    EXPECT_EQ(game.count("HEARD"), 1u);
    EXPECT_EQ(game.count("STARTED"), 2u);
}

TEST(Game, SurvivesAHostileProxyAndOpponent) {
    Session game(hostileServer);
    EXPECT_TRUE(game.runScript("tests/services/Tunnel.lua"));
    // Protobuf puts this word into the log lines it writes itself, so bad messages have to be
    // turned away before the library complains.
    EXPECT_EQ(game.count("libprotobuf"), 0u);
}

TEST(Game, SurvivesAHostileChatServer) {
    EXPECT_TRUE(Session(hostileServer).runScript("tests/services/Chat.lua"));
}

TEST(Game, TakesTheScramblersNumbersFromItsConfiguration) {
    // Server and game get the same two numbers, one by arguments and the other by configuration.
    // The path has 400 characters, more than the modulus of 300.
    Session game(rpcServer, {"--addend=-5", "--modulus=300"});
    game.writeData("config.gm", "Set RpcScramblerAddend -5\nSet RpcScramblerModulus 300\n");
    EXPECT_TRUE(game.runCase(R"(
        local path = string.rep("p", 400)
        test.equal(server(path):rpcFuncCall(nil, "describe"):cstr(), "/" .. path .. " None"))"));
}

TEST(Game, KeepsTryingAfterTheConnectionLostDialogIsDismissed) {
    Session game(rpcServer);
    // Three failures bring up the dialog. Attempts 1 to 3 lead to it, the fourth fails after it is
    // dismissed and the fifth is answered. That makes one dialog for each call and two in all,
    // hence the two cancel events.
    EXPECT_TRUE(game.runCase(R"(
        local before = gm_time.Timer.instance():getTime()
        test.equal(server("sync"):rpcFuncCall(nil, "failFourTimes"):cstr(), "attempt 5")
        test.equal(gm_time.Timer.instance():getTime(), before, "no frame runs behind the dialog")
        server("async"):rpcFuncCallAsync(nil, "failFourTimes", events:callback("done"))
        events:expect({ "done <attempt 5> false" }))",
                             "1000 dialog cancel\n1001 dialog cancel"));
    EXPECT_EQ(game.count(dialog), 2u);
    // Only the blocking call logs this failure; together with the next count it shows that the
    // asynchronous one doesn't.
    EXPECT_EQ(game.count("Failed to send request sync:failFourTimes"), 1u);
    EXPECT_EQ(game.count("Failed to send request"), 1u);
}

TEST(Game, AnswersADownloadWhileACallToItsServerIsRepeated) {
    // Nobody listens on this port. The procedure call is tried again after the dialog, while the
    // download gives up and reports nil. Its answer must not have to wait for the call ahead of
    // it.
    EXPECT_TRUE(Session(rpcServer).runCase(R"(
        net.proto.Service:new_local(HOST, test.parameters.closedPort, "x"):rpcProcCallAsync(nil, "x")
        net.http.FileLoader:new_local(HOST, test.parameters.closedPort, "x"):loadAsync("x", events:callback("load"))
        events:expect({ "load nil true" }))",
                                           "1000 dialog cancel"));
}

TEST(Game, EndsWhenTheConnectionLostDialogIsConfirmed) {
    // The first call would end the game with code 1 if it succeeded. The last asks for a restart
    // with the call still under way, and that must not bring a second dialog or a second round of
    // attempts.
    for (char const* const call : {"if server:rpcProcCall(nil, 'failAlways') then os.exit(1) end",
                                   "server:rpcFuncCallAsync(nil, 'failAlways', luax.Object(print))",
                                   "server:rpcProcCallAsync(nil, 'failAlways') terminate.restartScripts()"}) {
        Session game(rpcServer);
        game.writeData("scripts/startup.lua", "local server = " + game.service(game.port(), "game") +
                                                  "\nstartThread(function() " + call + " end)");
        // No event cancels the dialog here, and that counts as confirming it.
        EXPECT_EQ(game.run(""), 0) << game.output();
        EXPECT_EQ(game.count(dialog), 1u) << call;
        EXPECT_EQ(game.count("server returned non-ok result: HTTP/1.0 503"), 3u) << call;
    }
}

TEST(Game, AQuitEndsTheCallsThatCouldGoOnForEver) {
    // The first call blocks on a port that refuses it, the second repeats in the background beside
    // an online check, and the third waits for an answer that doesn't come.
    for (char const* const calls :
         {"lost:rpcProcCall(nil, 'x')", "lost:rpcProcCallAsync(nil, 'x') lost:checkOnline()",
          "silent:rpcProcCall(nil, 'silent')"}) {
        Session game(rpcServer);
        game.writeData("scripts/startup.lua",
                       "local lost = " + game.service(game.closedPort(), "game") +
                           "\nlocal silent = " + game.service(game.port(), game.root().path("marker")) +
                           "\nstartThread(function() " + calls + " end)");
        // Cancelling the dialog keeps the calls going, so only the quit can end them.
        EXPECT_EQ(game.run("300 dialog cancel\n1500 quit"), 0) << game.output();
        // The probe makes an attempt of its own once the other call has given up.
        EXPECT_LE(game.count("error at connect"), 4u) << "the log would grow without end";
    }
}

TEST(Game, AQuitCallsOffTheConnectToADuelsServer) {
    // It never accepts: the system takes connections until the backlog is full, and then answers no more.
    support::ClosedPort const deaf;
    // Linux queues one connection more than the backlog says, so a backlog of 1 is full after two.
    ASSERT_TRUE(socketApi::listen(deaf.socket(), 1));
    // The fillers stay open until the test ends and so keep their places in the queue while the
    // game tries to connect.
    support::ClosedPort const fillers[2];
    for (support::ClosedPort const& filler : fillers) {
        std::atomic<bool> const dontWait = true;
        socketApi::connect(filler.socket(), {INADDR_LOOPBACK, deaf.number()}, &dontWait);
    }
    Session game(rpcServer);
    game.writeData("scripts/startup.lua",
                   "startThread(function() net.Manager.instance():connect('127.0.0.1', " +
                       std::to_string(deaf.number()) + ", 'me', 'foe') end)");
    EXPECT_EQ(game.run("500 quit"), 0) << game.output();
    EXPECT_EQ(game.count("error at connect"), 1u);
    // The single failure must carry ECANCELED, which shows that the quit broke off the attempt and
    // not a refusal or a timeout.
    EXPECT_EQ(game.count(": " + std::to_string(ECANCELED)), 1u) << game.output();
}

TEST(Game, RestartsItsScriptsAlthoughACallNeverGetsThrough) {
    for (bool const isSilent : {false, true}) {
        Session game(rpcServer);
        std::string const service = isSilent ? game.service(game.port(), game.root().path("marker"))
                                             : game.service(game.closedPort(), "game");
        // The service expression follows close() directly, which Lua reads as the start of a new
        // statement. The file tells the second start from the first, so the game can end only if
        // the restart happens.
        game.writeData("scripts/startup.lua", R"(
            if io.open("restarted") then
                terminate.terminate()
            else
                io.open("restarted", "w"):close())" +
                                                  service + R"(:rpcProcCallAsync(nil, "silent")
                terminate.restartScripts()
            end)");
        EXPECT_EQ(game.run("0 dialog cancel"), 0) << game.output();
        // The closed port fails at once and brings up one dialog. Although that is cancelled, the
        // restart gives the call up and no second dialog follows.
        EXPECT_EQ(game.count(dialog), isSilent ? 0u : 1u) << "a silent server is not asked again";
    }
}

TEST(Game, EndsWithARequestInFlightAndOthersWaiting) {
    Session game(rpcServer);
    // The case ends with its requests unanswered. newproxy makes a userdata, because Lua 5.1 runs
    // __gc for userdata but not for tables, and the global keeps it alive until the Lua state
    // closes.
    EXPECT_TRUE(game.runCase(R"(
        local callback = luax.Object(function() print("CALLED BACK") end)
        holdQueue(callback)
        server():rpcFuncCallAsync(nil, "echo", callback)
        server():rpcProcCallAsync(nil, "echo")
        net.http.FileLoader:new_local(HOST, test.parameters.port, "files"):loadAndSaveAsync("late", callback, 0)

        -- A finaliser runs after the queue and the manager have stopped.
        lastWords = newproxy(true)
        getmetatable(lastWords).__gc = function()
            server():rpcFuncCallAsync(nil, "echo", callback)
            io.stderr:write("too late: ", tostring(server():rpcProcCall(nil, "echo")), "\n")
        end)"));
    EXPECT_EQ(game.count("CALLED BACK") + game.count(dialog), 0u);
    // The blocking call in the finaliser has to return false at once. Waiting there would keep the
    // game from ending.
    EXPECT_EQ(game.count("too late: false"), 1u) << game.output();
}

TEST(Game, TellsScriptsOfTheReturnFromTheBackground) {
    // The listener is registered before the case starts, so the event can't be missed. The seconds
    // depend on the run, so only an upper bound is checked.
    EXPECT_TRUE(support::GameRun().runScriptText(R"(
        local away
        local handler = net.Manager.instance():getLuaEventHandler()
        handler:registerListener("onAwake", luax.Object(function(seconds) away = seconds end))
        test.case("the event brings the seconds", function()
            test.isTrue(test.waitUntil(function() return away end) < 120)
        end))",
                                                 "1 background\n50 foreground"));
}

TEST(TwoGames, ChatAndExchangeTenThousandMessagesEachWay) {
    support::PythonPeer proxy("tests/support/peers/traffic_proxy.py");
    support::PythonPeer chat("tests/support/peers/chat.py");
    // Each port is read once and copied into the function, because both games use the same two
    // servers.
    auto const play = [proxyPort = proxy.readPort(), chatPort = chat.readPort()](char const* me,
                                                                                 char const* opponent) {
        support::GameRun game;
        game.addData("tests/services/data");
        game.setParameter("proxyPort", proxyPort);
        game.setParameter("chatPort", chatPort);
        game.setParameter("me", me);
        game.setParameter("opponent", opponent);
        return game.runScript("tests/services/Duel.lua");
    };
    // The games need each other as opponents and so must run at the same time, one on its own
    // thread and the other on this one.
    auto other = std::async(std::launch::async, play, "bob", "alice");
    EXPECT_TRUE(play("alice", "bob"));
    EXPECT_TRUE(other.get());
}
