/*
 * Builds lines from pieces, first in a plain buffer and then through output objects that pass them
 * to the log or the console. A line is opened by begin() and delivered by Send, while print() does
 * both in one call.
 */
#include "ovs/Output.h"

#include "ovs/Concat.h"
#include "tests/support/log/LogCapture.h"

#include <gmock/gmock.h>

using namespace ovs;
using testing::ElementsAre;

TEST(Concat, SkipsWholePiecesThatDoNotFit) {
    char line[10];
    // Nine characters fit beside the terminator. "1234" and "56" make six, "7890" would make ten
    // and is skipped, and "abc" fills the rest.
    EXPECT_STREQ(concatStrings(line, sizeof line, "1234", "too long", nullptr, "56", "7890", "abc"),
                 "123456abc");
}

TEST(Output, BuildsAndPrintsLines) {
    support::LogCapture log;
    LogOutput output("reader");
    char const* const absent = nullptr;
    // Hex applies to the 255 alone, and "closed" is ignored because Send has already ended the
    // line.
    output.begin(MSG_ERROR) << absent << true << OUTPUT::Hex << 255 << 0 << -3 << 0.5f << OUTPUT::Send
                            << "closed" << OUTPUT::Send;
    output.begin(MSG_ERROR) << std::string(4000, 'a').c_str() << std::string(200, 'b').c_str() << "c"
                            << OUTPUT::Send;
    output.print(MSG_WARNING, "line ", 3, ", column ", 14, ".");
    output.print(MSG_REPORT, "scale ", 0.25);
    output.print(MSG_INFO, "dropped");
    output.begin(MSG_ERROR) << 0.25L << static_cast<void const*>(&output) << OUTPUT::Send;
    char address[32];
    std::snprintf(address, sizeof address, "0.250%p", static_cast<void*>(&output));
    EXPECT_THAT(log.texts(), ElementsAre("NULLtrue0x000000FF0-30.500", std::string(4000, 'a') + "c",
                                         "line 3, column 14.", "scale 0.250000", address));
    EXPECT_EQ(log.lines()[2], (support::LogLine{MSG_WARNING, "reader", "line 3, column 14."}));
}

TEST(Output, TheConsoleGetsEveryLineAsItIs) {
    testing::internal::CaptureStdout();
    // The text must not be taken as a format, or "%s" would be replaced.
    ConsoleOutput().print(MSG_DEBUG, "100%s", " sure");
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "100%s sure\n");
}
