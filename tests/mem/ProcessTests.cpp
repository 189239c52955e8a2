/*
 * Runs a separate probe program for each test and compares what it prints, because what happens
 * before `main` and after it can only be watched from outside the process. The helper builds a
 * shell command, gathers the output up to its end and checks the exit status. The tests differ
 * only in the flags they pass and the text they expect.
 */
#include <gmock/gmock.h>

#include <cstdio>
#include <string>

namespace {

using namespace testing;

/// The probe's diagnostic output.
std::string runProbe(std::string const& arguments) {
    // The leaks are planted, so the sanitizer's own leak check would only get in the way.
    std::string const command = "ASAN_OPTIONS=detect_leaks=0 " EXIT_PROBE_COMMAND " " + arguments + " 2>&1";
    FILE* const pipe = popen(command.c_str(), "r");
    std::string text;
    // The character stays an int until it is compared, so a byte of 0xFF is not taken for EOF.
    // Reading to the end before pclose() keeps the probe from blocking on a full pipe.
    for (int character; (character = std::fgetc(pipe)) != EOF;) {
        text += static_cast<char>(character);
    }
    // A status of 0 means a normal exit with code 0, so a crash after `main` fails the test too,
    // with the output shown as the message.
    EXPECT_EQ(pclose(pipe), 0) << text;
    return text;
}

TEST(ProcessMemory, TheDefaultPoolLivesInsideTheTransportsLifeAndEndsQuietly) {
    EXPECT_EQ(runProbe(""), "transport starts without the pool\n"
                            "main has sys-ovsdefault\n"
                            "transport stops without the pool, allocating 100\n");
}

TEST(ProcessMemory, StaticObjectsAreGoneBeforeTheLeakCheck) {
    EXPECT_THAT(runProbe("-md -mm"),
                AllOf(HasSubstr("main has sys-ovsdefault-monitor\n"),
                      HasSubstr("No memory leaks found in pool 'sys-ovsdefault-debug'\n")));
}

// The probe plants exactly one block of 123 bytes, hence a count of 1 and a total of 123. The
// address and the allocation number are left open, since they may vary.
TEST(ProcessMemory, MemdebugReportsAPlantedLeak) {
    EXPECT_THAT(runProbe("-memdebug leak-block"),
                AllOf(HasSubstr("= MEMORY LEAKS FOUND IN POOL 'sys-ovsdefault-debug':\n"),
                      ContainsRegex(R"(\|        123 \| +[0-9]+ \| 3 \(MALLOC\))"),
                      HasSubstr("total count: 1 | total user size: 123\n")));
}

TEST(ProcessMemory, ALeakedHandleIsReportedForEachPoolOfTheChain) {
    EXPECT_THAT(
        runProbe("-md -mm leak-handle"),
        HasSubstr("system default pool will not released - resources leak in program\n\n"
                  "Pool {sys-ovsdefault-monitor} of class {mem::pools::MonitorPool} has no support for "
                  "leaks detection\n"
                  "No memory leaks found in pool 'sys-ovsdefault-debug'\n"
                  "Pool {sys-ovsdefault} of class {mem::pools::CrtPool} has no support for leaks "
                  "detection\n"));
}

} // namespace
