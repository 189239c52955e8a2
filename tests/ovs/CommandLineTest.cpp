#include "crt/CommandLine.h"

#include <gmock/gmock.h>

TEST(CommandLine, IsThatOfTheProcess) {
    EXPECT_THAT(crt::getCommandLineArg(0), testing::EndsWith("ovs_tests"));
    EXPECT_EQ(crt::getCommandLineArg(crt::getCommandLineArgCount()), nullptr);
}

TEST(CommandLine, IsSplitIntoFlagsAndValues) {
    std::string const original = crt::getCommandLine();
    crt::detail::setCommandLine("game  -DEV\r\n-map \"my map\" -x=1 -x=\"2 3\" -last");

    EXPECT_STREQ(crt::getCommandLine(), "game  -DEV  -map \"my map\" -x=1 -x=\"2 3\" -last");
    EXPECT_EQ(crt::getCommandLineArgCount(), 7u);
    EXPECT_TRUE(crt::hasCommandLineFlag("-dev"));
    EXPECT_FALSE(crt::hasCommandLineFlag("-de"));
    EXPECT_STREQ(crt::getCommandLineValue("-map"), "my map");
    EXPECT_EQ(crt::getCommandLineValue("-last"), nullptr);
    EXPECT_STREQ(crt::getCommandLineSuffix("-x="), "2 3");
    EXPECT_EQ(crt::getCommandLineSuffix("-X="), nullptr);

    crt::detail::setCommandLine(original.c_str());
}
