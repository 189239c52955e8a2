/*
 * Replaces the process's command line, through a file or a string, and reads it back whole, by
 * index and by option name. The text is shared by the whole process, so these tests save the
 * original first and put it back at the end.
 */
#include "crt/CommandLine.h"
#include "ovs/TokenList.h"
#include "tests/support/temp_folder/TempFolder.h"

#include <gmock/gmock.h>

using namespace std::string_literals;

TEST(CommandLine, IsThatOfTheProcess) {
    EXPECT_THAT(crt::getCommandLineArg(0), testing::EndsWith("ovs_tests"));
    EXPECT_EQ(crt::getCommandLineArg(crt::getCommandLineArgCount()), nullptr);
}

TEST(CommandLine, KeepsTheBordersOfTheArguments) {
    std::string const original = crt::getCommandLine();
    support::TempFolder const folder;
    // The s suffix keeps the zero bytes that end the arguments; a plain literal would stop after
    // "game". Quotes inside an argument are lost, and its newline becomes a space.
    crt::detail::readCommandLine(
        folder.write("cmdline", "game\0-lang\0\0say \"hi\" now\0 5\" \0two\nlines\0-dev\0"s).c_str());
    std::vector<std::string> arguments;
    for (unsigned index = 0; char const* const argument = crt::getCommandLineArg(index); ++index) {
        arguments.push_back(argument);
    }
    EXPECT_THAT(arguments,
                testing::ElementsAre("game", "-lang", "", "say hi now", " 5 ", "two lines", "-dev"));
    EXPECT_STREQ(ovs::TOKEN_LIST(crt::getCommandLine()).getTokenAfter("-lang"), "");
    crt::detail::setCommandLine(original.c_str());
}

TEST(CommandLine, IsSplitIntoFlagsAndValues) {
    std::string const original = crt::getCommandLine();
    crt::detail::setCommandLine("game  -DEV\r\n-map \"my map\" -x=1 -x=\"2 3\" -last");

    // "\r\n" turns into two spaces, one for each character.
    EXPECT_STREQ(crt::getCommandLine(), "game  -DEV  -map \"my map\" -x=1 -x=\"2 3\" -last");
    EXPECT_EQ(crt::getCommandLineArgCount(), 7u);
    EXPECT_TRUE(crt::hasCommandLineFlag("-dev"));
    EXPECT_FALSE(crt::hasCommandLineFlag("-de"));
    EXPECT_STREQ(crt::getCommandLineValue("-map"), "my map");
    EXPECT_EQ(crt::getCommandLineValue("-last"), nullptr);
    // Of the two "-x=" arguments the later one wins, without its quotes. Unlike flags, suffixes
    // are matched by case.
    EXPECT_STREQ(crt::getCommandLineSuffix("-x="), "2 3");
    EXPECT_EQ(crt::getCommandLineSuffix("-X="), nullptr);

    crt::detail::setCommandLine(original.c_str());
}
