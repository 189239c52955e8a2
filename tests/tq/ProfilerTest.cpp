/*
 * Records scopes, allocations and pools with the profiler and checks the resulting stream through
 * an outside decoder, a Python script whose lines Capture parses. The Profiler tests run in each
 * of four modes, into a file in a temporary folder or over a TCP pipe. A stream has to be finished
 * by stop() or endStream() before its records are compared. Command line and working directory are
 * shared by the whole process, so tests set them before start(). The last tests run the whole game
 * with the profiler switched on by its arguments.
 */
#include "crt/CommandLine.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/game/GameRun.h"
#include "tests/support/log/OutputCapture.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tests/support/python_peer/PythonPeer.h"
#include "tq/TcpServerPipe.h"
#include "tq/Transport.h"
#include "trace/Profile.h"
#include "trace/Sentinels.h"
#include "trace/Tracer.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <latch>
#include <sstream>

namespace tq::transport {
namespace {

using testing::Contains;
using testing::HasSubstr;
using trace::Tracer;

constexpr char const* decoderScript = "tools/profiler/dump_capture.py";
constexpr char const* captureName = "(dummy device){dummy user}.tqraw";
constexpr int threadCount = 8;
constexpr uint32_t scopesEach = 1500;

/// What the outside decoder makes of a stream.
struct Capture {
    explicit Capture(support::PythonPeer& decoder) {
        // An empty line ends the loop. Otherwise a line holds the time, the thread id and the
        // record, which keeps its own tabs: time 3, thread 77 and an enter-named record are stored
        // under thread 77 with time 3.
        for (std::string line; !(line = decoder.readLine()).empty();) {
            uint64_t time;
            uint32_t threadId;
            std::istringstream fields(line);
            std::string record;
            std::getline(fields >> time >> threadId >> std::ws, record);
            // The scope and how long it took.
            if (record.starts_with("leave")) {
                // Cut to the bare word, as the duration varies from run to run and records are
                // compared as text.
                record.resize(std::strlen("leave"));
            }
            records.push_back(record);
            byThread[threadId].push_back(record);
            times[record] = time;
        }
        EXPECT_EQ(decoder.finish(), 0);
    }

    static Capture ofFile(std::string const& path) {
        support::PythonPeer decoder(decoderScript, {path});
        return Capture(decoder);
    }

    std::vector<std::string> records;
    std::map<uint32_t, std::vector<std::string>> byThread;
    std::map<std::string, uint64_t> times;
};

// Makes a pointer from a plain number, so that the decoded stream shows a value known beforehand.
// Nothing lies behind it to be read.
void* address(uintptr_t value) {
    return reinterpret_cast<void*>(value);
}

/// Records enough from eight threads to go round the ring several times. Gives the threads' ids.
std::vector<uint32_t> recordFromThreads() {
    std::vector<uint32_t> ids(threadCount);
    // Keeps all eight threads alive together: the system may give the id of an ended thread to a
    // new one, and two threads' records would then merge.
    std::latch allAlive(threadCount);
    std::vector<std::jthread> threads;
    for (uint32_t& id : ids) {
        threads.emplace_back([&] {
            id = static_cast<uint32_t>(thread::getCurrentThreadId());
            allAlive.arrive_and_wait();
            for (uint32_t count = 0; count < scopesEach; ++count) {
                Tracer::enter(address(count));
                Tracer::leave();
            }
        });
    }
    // Destroying the jthreads joins them, so ids is complete and the recording over before the
    // return.
    threads.clear();
    return ids;
}

// Compares thread by thread, as the order between threads is open. Each must show enter 0, leave,
// enter 1, leave and so on up to 1499, which is 3000 records with nothing between them. An id
// without records makes at() throw.
void expectNothingLost(Capture const& capture, std::vector<uint32_t> const& threadIds) {
    std::vector<std::string> expected;
    for (uint32_t count = 0; count < scopesEach; ++count) {
        expected.insert(expected.end(), {"enter\t" + std::to_string(count), "leave"});
    }
    for (uint32_t id : threadIds) {
        EXPECT_TRUE(capture.byThread.at(id) == expected);
    }
}

class Profiler : public testing::TestWithParam<std::pair<ModeId, std::string>> {
protected:
    // The capture file is written to the working directory. The destructor moves out of the folder
    // before the member that owns it is destroyed.
    Profiler() { std::filesystem::current_path(folder.path()); }
    ~Profiler() override { std::filesystem::current_path("/"); }

    void startIntoFile() {
        crt::detail::setCommandLine(("game -tq.pipe=sf -tq.mode=" + GetParam().second).c_str());
        start();
    }

    Capture stopAndDecode() {
        stop();
        return Capture::ofFile(folder.path(captureName));
    }

    support::TempFolder folder;
};

TEST_P(Profiler, LosesNothingOfEightThreadsInAFile) {
    startIntoFile();
    std::vector<uint32_t> const threadIds = recordFromThreads();
    expectNothingLost(stopAndDecode(), threadIds);
}

TEST_P(Profiler, AnnouncesItselfAndLosesNothingOverTcp) {
    // The loopback address, so the announcement stays on this machine.
    net::core::socketApi::setBroadcastAddress(0x7F000001);
    crt::detail::setCommandLine(std::string(3000, 'p').c_str());
    support::PythonPeer decoder(decoderScript, {"--wait", "0"});
    std::vector<uint32_t> threadIds;
    {
        TcpServerPipe pipe(0, decoder.readPort());
        beginStream(GetParam().first, pipe);
        threadIds = recordFromThreads();
        // The stream is ended and the pipe destroyed before Capture reads the decoder's output to
        // its end.
        endStream();
    }
    Capture const capture(decoder);
    EXPECT_THAT(capture.records.front(), testing::EndsWith("ppp\ttizen\tdummy device\tdummy user"));
    expectNothingLost(capture, threadIds);
}

TEST_P(Profiler, EncodesEveryKindWithoutAllocatingAndDropsWhatCannotFit) {
    // Built before the counter starts, so their own memory is not counted. The first is too long
    // for all modes and has to vanish without a trace: the record named early directly follows the
    // module record below.
    std::string const oversized(70000, 'x'), almostTheRing(65490, 'x');
    startIntoFile();
    {
        support::AllocationCounter allocations;
        Tracer::enterNamed(oversized.c_str(), 77, 5);
        Tracer::enterNamed("early", 77, 3);
        profile::onAlloc(address(1), 128, address(2), 16384);
        profile::onRealloc(address(1), 128, address(3), 9, address(2));
        profile::onFree(address(1), 128, address(3));
        // Above the signed 32-bit range, to show that sizes come back unsigned, as 3221225472.
        profile::onSizedFree(address(1), 0xC0000000, address(4), 7);
        profile::onPoolCreated(5, 0, address(6), 300, "Class", nullptr);
        profile::onWrappingPoolCreated(6, 0, 5, "Wrapper", "w");
        profile::onUnboundedPoolCreated(7, 0, nullptr, profile::unboundedSize, "Crt", "c");
        profile::onPoolDestroyed(5);
        // Whether this one fits depends on the mode; none may wait for it for ever.
        Tracer::enterNamed(almostTheRing.c_str(), 77, 9);
        EXPECT_EQ(allocations.count(), 0u);
    }
    Capture capture = stopAndDecode();
    // Removes the long record where it did fit and does nothing where it was dropped, so one list
    // serves all modes.
    std::erase(capture.records, "enter-named\t" + almostTheRing);
    // The modes bif and bi are locked and put 1 at the end of the stream record, while ai and aa
    // put 2.
    bool const isLocked = GetParam().second.starts_with("bi");
    EXPECT_THAT(
        capture.records,
        testing::ElementsAre(
            std::string("stream\ttizen\tdummy device\tdummy user\t1000000\t") + (isLocked ? "1" : "2"),
            "thread\t0\ttq-starter-thread", "module\t0\t0\tdummy module\tdummy uid", "enter-named\tearly",
            "alloc\t1\t128\t2\t16384", "realloc\t1\t128\t3\t9\t2", "free\t1\t128\t3",
            "sized-free\t1\t3221225472\t4\t7", "pool\t5\t0\t6\t300\tClass\t",
            "wrapping-pool\t6\t0\t5\tWrapper\tw", "unbounded-pool\t7\t0\t0\t4294967295\tCrt\tc",
            "pool-end\t5", "stop\t0\t0", "thread-end"));
    EXPECT_EQ(capture.times["enter-named\tearly"], 3u);
    EXPECT_EQ(capture.byThread[77].front(), "enter-named\tearly");
}

TEST_P(Profiler, StopsWhileThreadsAreStillRecording) {
    startIntoFile();
    std::atomic<uint32_t> recorded = 0;
    std::vector<std::jthread> threads;
    for (int count = 0; count < 3; ++count) {
        threads.emplace_back([&] {
            // More thread ids than the locked modes remember.
            while (Recorder::current()) {
                Tracer::enterNamed("busy", recorded++ % 300, 0);
                std::this_thread::yield();
            }
        });
    }
    // More than 1000 numbers have been handed out by then, so each of the 300 ids has come up at
    // least three times. The threads leave their loops once stop() makes Recorder::current() null,
    // and are joined at the end of the test.
    ASSERT_TRUE(support::waitUntil([&] { return recorded > 1000; }));
    Capture const capture = stopAndDecode();
    EXPECT_GE(capture.byThread.size(), 300u);
}

INSTANTIATE_TEST_SUITE_P(Modes, Profiler,
                         testing::Values(std::pair(ModeId::Bif, "bif"), std::pair(ModeId::Bi, "bi"),
                                         std::pair(ModeId::Ai, "ai"), std::pair(ModeId::Aa, "aa")),
                         [](auto const& info) { return info.param.second; });

TEST(ProfilerOptions, ChooseModeAndFileOrLeaveItOff) {
    struct Case {
        char const* line;
        char const* output;
        size_t fileCount;
    };
    // Mode nop keeps the profiler off even with a pipe named, while -memmonitor alone turns it on.
    // Mode names are case-sensitive: AA is reported and bi used, though aa is a mode.
    for (Case const& c : {Case{"game -dev", "", 0},
                          {"game -tq.mode=nop -tq.pipe=ts", "", 0},
                          {"game -memmonitor", "initialized (mode aa)", 1},
                          {"game -tq.mode=bi -tq.mode=AA", "value for -tq.mode=: AA, defaulting to bi", 1}}) {
        support::TempFolder const folder;
        support::OutputCapture const output;
        std::filesystem::current_path(folder.path());
        crt::detail::setCommandLine(c.line);
        start();
        EXPECT_EQ(Recorder::current() != nullptr, c.fileCount != 0) << c.line;
        stop();
        EXPECT_THAT(output.text(), HasSubstr(c.output));
        std::vector<std::filesystem::path> const files(std::filesystem::directory_iterator("."), {});
        EXPECT_THAT(files, testing::SizeIs(c.fileCount));
        for (auto const& file : files) {
            EXPECT_THAT(file.filename(),
                        testing::MatchesRegex(R"(\[[0-9+-]{19}\]\(dummy device\).*\.tqraw)"));
        }
    }

    // The last of those folders is gone.
    support::OutputCapture const output;
    // Still uses the command line of the last case, which asks for recording, but in a working
    // directory that no longer exists.
    start();
    stop();
    EXPECT_THAT(output.text(), HasSubstr("cannot create the capture file"));
    // Gives the tests that follow a working directory that exists.
    std::filesystem::current_path("/");
}

TEST(ProfiledGame, ShowsItsPoolsThreadsAndScopes) {
    support::GameRun game;
    ASSERT_TRUE(game.runScriptText(R"(test.case("frames", function()
            swf.FlashManager.instance():loadFlash("main_menu")
            test.waitFrames(3)
        end))",
                                   "", {"-tq.pipe=sf", "-memmonitor", "gamelib-model-Manager"}));
    Capture const capture = Capture::ofFile(game.root().path(captureName));
    EXPECT_THAT(capture.records, Contains(testing::MatchesRegex("unbounded-pool\t.*sys-ovsdefault.*")));
    EXPECT_THAT(capture.records, Contains(testing::MatchesRegex("pool\t.*gamelib-model-Manager.*")));
    EXPECT_THAT(capture.records, Contains(testing::StartsWith("alloc\t")));
    EXPECT_THAT(capture.records, Contains(testing::StartsWith("thread\t")).Times(testing::Gt(1)));
    EXPECT_THAT(capture.records, Contains(testing::MatchesRegex("enter-named\t.*soundProject.datacompile")));
    EXPECT_EQ(capture.records.back(), "thread-end");

    // Where a frame's time goes.
    for (char const* scope :
         {"gm::update", "inp::Manager::instance()->update()",
          "swf::FlashManager::instance()->update(wasLoading ? 0 : elapsed)",
          "ap::Manager::instance()->update(elapsed)", "sound2::SoundEngine::update()", "gm::render",
          "asset::AssetManager::instance()->render(camera)", "gmd::Manager::instance()->render(camera)",
          "present", "swf::FlashManager::loadFlashFile", "sound2::SoundEngine::init"}) {
        // Compares whole records, so a scope has to keep its text to the letter, down to the
        // arguments of the call.
        EXPECT_THAT(capture.records, Contains("enter-named\t" + std::string(scope)));
    }
}

TEST(ProfiledGame, CompletesItsCaptureWhenAScriptEndsIt) {
    // Both statements end the process from inside a script. The exit status must be the 3 asked
    // for, and a final thread-end shows that the stream was still brought to its proper end.
    for (char const* statement : {"ovs.App:Exit(3)", "os.exit(3)"}) {
        support::GameRun game;
        game.writeData("scripts/exit.lua", statement);
        EXPECT_EQ(game.run("", {"-tq.pipe=sf", "-lua.startup=exit.lua"}), 3) << game.output();
        EXPECT_EQ(Capture::ofFile(game.root().path(captureName)).records.back(), "thread-end") << statement;
    }
}

} // namespace
} // namespace tq::transport
