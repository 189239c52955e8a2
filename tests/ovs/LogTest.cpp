/*
 * Sends messages through the logging macros and printf-like helpers and compares what a capture
 * receives. The cases cover the threshold, splitting into lines, number formats, messages logged
 * while another is being built, and two threads logging at once.
 */
#include "ovs/Log.h"

#include "tests/support/log/LogCapture.h"

#include <gmock/gmock.h>

#include <thread>

using namespace ovs;
using support::LogCapture;
using support::LogLine;
using testing::ElementsAre;
using Texts = std::vector<std::string>;

TEST(Log, EvaluatesNothingBelowTheThreshold) {
    LogCapture log(MSG_ERROR);
    int evaluated = 0;
    // The warning is below the threshold, so its operand must not run. The error therefore prints
    // 1 and the fatal message 2.
    OVS_LOG_WARNING("a") << ++evaluated;
    OVS_LOG_ERROR("b") << ++evaluated;
    OVS_LOG_FATAL(nullptr) << ++evaluated;
    EXPECT_THAT(log.lines(), ElementsAre(LogLine{MSG_ERROR, "b", "1"}, LogLine{MSG_FATAL, "<none>", "2"}));
}

TEST(Log, DeliversAMessageLineByLine) {
    // A newline ends a line instead of starting one: "abc\n" is one line and "\n\n" two empty
    // ones, yet an empty message still gives one line. 5000 characters are cut to 4095.
    std::pair<std::string, Texts> const cases[] = {
        {"a\n\nb", {"a", "", "b"}},
        {"abc\n", {"abc"}},
        {"", {""}},
        {"\n\n", {"", ""}},
        {std::string(5000, 'x'), {std::string(4095, 'x')}},
    };
    for (auto const& [message, lines] : cases) {
        LogCapture log;
        OVS_LOG_REPORT("test") << message;
        EXPECT_EQ(log.texts(), lines);
    }
}

TEST(Log, FormatsValues) {
    LogCapture log;
    // boolalpha affects what follows it, so true is still printed as 1.
    OVS_LOG_INFO("") << -1 << ' ' << 2u << ' ' << 0.5f << ' ' << true << boolalpha << false
                     << static_cast<char const*>(nullptr);
    // hex applies to the 32-bit values, while the 64-bit ones stay decimal: -1 becomes ffffffff,
    // but -1ll remains -1.
    OVS_LOG_INFO("") << hex << 255 << ' ' << -1 << ' ' << 255ull << ' ' << -1ll << ' ' << hexWord << 0xabu
                     << dec << ' ' << 16;
    // A width holds for the next value alone: "ab" gets three spaces, "c" none, and the empty
    // string becomes two spaces.
    OVS_LOG_INFO("") << setw(5) << "ab"
                     << "c" << setw(2) << "" << 7;
    // Padding has a limit: a width of 300 gives 127 spaces and the x.
    OVS_LOG_INFO("") << setw(300) << "x";
    EXPECT_THAT(log.texts(), ElementsAre("-1 2 0.5 1false<NULL>", "ff ffffffff 255 -1 0x000000AB 16",
                                         "   abc  7", std::string(127, ' ') + "x"));
}

TEST(Log, AnOperandThatLogsLeavesItsOwnMessageIntact) {
    LogCapture log;
    auto const noisy = [] {
        OVS_LOG_INFO("") << "a much longer inner message";
        return 42;
    };
    std::string const full(Log::messageBufferSize - 1, 'x');
    OVS_LOG_INFO("") << "outer " << noisy() << " end";
    // The outer text already fills the buffer, so the inner message arrives empty and the 42 is
    // dropped, but the outer text stays whole.
    OVS_LOG_INFO("") << full << noisy();
    EXPECT_THAT(log.texts(), ElementsAre("a much longer inner message", "outer 42 end", "", full));
}

TEST(Log, KeepsMessagesOfSeveralThreadsWhole) {
    constexpr size_t messagesEach = 200;
    LogCapture log;
    auto const chatter = [](char const* word) {
        for (size_t i = 0; i < messagesEach; ++i) {
            OVS_LOG_INFO("") << word << '-' << word;
        }
    };
    std::thread other(chatter, "left");
    chatter("right");
    other.join();
    EXPECT_EQ(log.count("left-left"), messagesEach);
    EXPECT_EQ(log.count("right-right"), messagesEach);
}

TEST(Log, NamesLevels) {
    EXPECT_EQ(Log::levelFromName("report"), MSG_REPORT);
    EXPECT_EQ(Log::levelFromName("DEBUG"), MSG_DEBUG);
    for (char const* unknown : {"", "Reports", static_cast<char const*>(nullptr)}) {
        EXPECT_EQ(Log::levelFromName(unknown), MSG_NONE);
    }
    // Levels outside the range take the name at the nearer end.
    EXPECT_STREQ(Log::levelName(-5), "Fatal");
    EXPECT_STREQ(Log::paddedLevelName(1000), "Debug     ");
}

TEST(Log, FormattedHelpersDropInfoAndDebug) {
    LogCapture log;
    logErrorF("%s %d", "code", 7);
    logWarningF("%.1f", 0.5);
    logReportF("%c", 'r');
    // The capture would accept this level; the helper itself drops it.
    logF(MSG_INFO, "never");
    logF(MSG_REPORT, "shown");
    EXPECT_THAT(log.lines(),
                ElementsAre(LogLine{MSG_ERROR, "OVS", "code 7"}, LogLine{MSG_WARNING, "OVS", "0.5"},
                            LogLine{MSG_REPORT, "OVS", "r"}, LogLine{MSG_REPORT, "OVS", "shown"}));
}
