/*
 * Takes one application object through its kernel's start and stop, then makes fatal errors and
 * assertions fire with and without such an object. The first test follows the global pointers and
 * the use count of the settings component; the others read what the failures print.
 */
#include "ovs/Application.h"

#include "ovs/Fatal.h"
#include "ovs/Settings.h"
#include "tests/support/log/OutputCapture.h"

#include <gmock/gmock.h>

namespace {

class GameWithData : public ovs::APPLICATION {
    std::optional<std::string> findDataDirectory(char const*) override { return "data/"; }
};

/// Death tests match standard error, and fatal errors go to standard output.
void failFatally() {
    dup2(STDERR_FILENO, STDOUT_FILENO);
    ovs::fatalError("no device", 3);
}

} // namespace

TEST(Application, StartsAndStopsItsKernelOnce) {
    {
        GameWithData game;
        game.initKernel("game -dev");
        // The second call must change nothing: "-dev" stays at index 1 and the settings component
        // keeps a use count of 1, so a single termKernel() is enough to stop it.
        game.initKernel("ignored");
        EXPECT_EQ(ovs::AppBase->getCommandLine().findToken("-dev"), 1);
        EXPECT_STREQ(ovs::App->getDataDirectory(), "data");
        EXPECT_EQ(ovss::Component::componentUseCount(), 1);

        game.termKernel();
        EXPECT_EQ(game.getDataDirectory(), nullptr);
        EXPECT_FALSE(ovss::Component::isActive());
    }
    EXPECT_EQ(ovs::AppBase, nullptr);
}

TEST(ApplicationDeathTest, FatalErrorsStopTheProgram) {
    EXPECT_DEATH(failFatally(), "Fatal error: no device");
    EXPECT_DEATH(OVS_ASSERT(1 + 1 == 3), "Condition '1 \\+ 1 == 3' is false");

    // While an application exists, the same error ends the process with the given code 3 and a
    // framed text.
    ovs::APPLICATION application;
    EXPECT_EXIT(failFatally(), testing::ExitedWithCode(3), "\\*+ Fatal Error:\nno device\n\\*+");
}

TEST(Application, ReportsOnlyTheFirstAssertionAndGoesOn) {
    ovs::APPLICATION application;
    support::OutputCapture output;
    OVS_ASSERT_MSG(ovs::App == nullptr, "first");
    OVS_ASSERT_MSG(ovs::App == nullptr, "second");
    EXPECT_THAT(output.text(), testing::EndsWith("Condition 'ovs::App == nullptr' is false: first\n"));
}
