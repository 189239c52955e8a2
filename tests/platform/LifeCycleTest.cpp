/*
 * Checks how a program starts, changes between foreground and background, and ends. Programs are
 * run as separate processes with event scripts, environment variables, signals and redirected
 * output. What counts is the exit code, the printed messages and the registry file: a run that got
 * going has to save "Ended=yes" however it is asked to quit, and one with unusable settings has to
 * stop with a message before anything is reported.
 */
#include "tests/platform/Probes.h"
#include "tests/support/WaitUntil.h"

#include <csignal>
#include <filesystem>

using support::Events;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

TEST(LifeCycle, ForegroundAndBackgroundAlternateAndTheRegistryIsSavedAtTheEnd) {
    FormProbe probe;
    // Lines are sorted by time, and those of the same time keep their order: at 40, quit comes
    // before the back key, which is therefore not reported. The second "background" changes
    // nothing, and the touch at 20 is ignored because the program is in the background.
    std::string const events = "# Lines need not be in order.\r\n"
                               "30 foreground\r\n"
                               "0 foreground\n\n"
                               "10 background\n"
                               "10 background\n"
                               "20 touch down 0 40 130\n"
                               "20 touch up 0 40 130\n"
                               "40 quit\n"
                               "40 key back";
    ASSERT_EQ(probe.run(events), 0) << probe.output();
    EXPECT_THAT(reportsOf(probe), ElementsAre("foreground", "background", "foreground", "terminating"));
    EXPECT_THAT(probe.root().read("data/app-registry.ini"), HasSubstr("Ended=yes"));
}

TEST(LifeCycle, SignalsThatComeTogetherQuitAndSaveAndALaterOneEndsAProgramThatDoesNotRespond) {
    for (int const signal : {SIGINT, SIGTERM, SIGHUP}) {
        FormProbe probe;
        support::Process& process = probe.start("");
        // The signals are sent only once the program is up and able to handle them.
        ASSERT_TRUE(probe.waitForOutput("foreground")) << probe.output();
        process.kill(signal);
        // A different second signal right behind the first, as when a terminal closes. It must not
        // cut off the saving.
        process.kill(signal == SIGHUP ? SIGTERM : SIGHUP);
        EXPECT_EQ(process.wait(), 0) << probe.output();
        EXPECT_THAT(probe.root().read("data/app-registry.ini"), HasSubstr("Ended=yes"));
    }

    support::Program busy("tests/registry_probe");
    support::Process& process = busy.start("");
    ASSERT_TRUE(busy.waitForOutput("saved 0"));
    process.kill(SIGINT);
    // A signal close to the first counts as part of the same request, so SIGTERM is repeated until
    // one is late enough to end the program.
    EXPECT_TRUE(support::waitUntil([&] {
        process.kill(SIGTERM);
        return !process.isRunning();
    }));
    // The usual exit code for a death by signal: 128 + 15 = 143.
    EXPECT_EQ(process.wait(), 128 + SIGTERM);
}

TEST(LifeCycle, AProgramWhoseLogNobodyTakesSavesAllTheSame) {
    // In the first case sed quits after one line, and later output meets a broken pipe. In the
    // second the error output is closed from the start, so its descriptor could be given to the
    // next file that is opened.
    for (char const* const redirection : {"2>&1 | sed /foreground/q", "2>&-"}) {
        FormProbe probe;
        probe.redirect(redirection);
        // The exit code is not checked, since with the pipe it would be that of sed. The pause
        // lets sed quit before the taps cause more output.
        probe.run(Events().wait(200).tap(40, 130).tap(40, 130).thenQuit());
        EXPECT_THAT(probe.root().read("data/app-registry.ini"), HasSubstr("Ended=yes")) << redirection;
        EXPECT_THAT(probe.root().read("output.wav"), StartsWith("RIFF")) << "the log lands in no other file";
    }
}

TEST(LifeCycle, ABadEventLineStopsTheStartWithItsNumber) {
    FormProbe probe;
    for (std::string const line :
         {"quit", "-1 quit", "5 jump", "5 quit now", "5 touch down 0 1", "5 touch tap 0 1 2",
          "5 touch up -1 1 2", "5 key home", "5 dialog", "5 tilt 1 2 nan", "5 magnetic 1 2 3 4",
          "5 location 91 0", "5 mic none.wav", "5 mic run.events", "5 shot", "5 text"}) {
        EXPECT_NE(probe.run("0 enter\n# comment\n" + line + "\n9 quit\n"), 0) << line;
        EXPECT_THAT(probe.output(), HasSubstr("run.events, line 3: ")) << line;
        EXPECT_THAT(reportsOf(probe), IsEmpty()) << line;
    }
}

TEST(LifeCycle, AnUnusableEnvironmentStopsTheStartWithAMessage) {
    struct Case {
        char const* variable;
        std::optional<std::string> value;
        char const* message;
    };
    // A value of nullopt removes the variable. The other rows give a screen without a height, one
    // without a width, and paths into a folder that does not exist.
    Case const cases[] = {
        {"OSP_HEADLESS", std::nullopt, "set OSP_HEADLESS=1"},
        {"OSP_SCREEN", "1280", "OSP_SCREEN must be WIDTHxHEIGHT"},
        {"OSP_SCREEN", "0x10", "OSP_SCREEN must be WIDTHxHEIGHT"},
        {"OSP_APP_ROOT", "none/here", "there is no root folder /"},
        {"OSP_EVENTS", "none.events", "cannot read the event file none.events"},
        {"OSP_AUDIO_OUT", "none/sound.wav", "cannot write none/sound.wav"},
    };
    for (auto const& [variable, value, message] : cases) {
        support::Program probe("tests/gl_probe");
        // Sockets of a Wayland desktop are looked for in this folder. Pointing it at the probe's
        // own keeps a desktop that happens to be running out of the test.
        probe.setVariable("XDG_RUNTIME_DIR", probe.root().path());
        probe.setVariable(variable, value);
        // Exactly 1, so a crash or a signal does not pass for a refusal.
        EXPECT_EQ(probe.run("0 quit"), 1) << variable;
        EXPECT_THAT(probe.output(), HasSubstr(message));
        EXPECT_FALSE(std::filesystem::exists(probe.root().path("none"))) << "nothing is created";
    }
}

TEST(LifeCycle, AnUprightProgramRefusesAScreenThatWouldCropIt) {
    FormProbe probe;
    // The limit is 480 columns for 800 rows: one more column is already refused, and so is
    // landscape.
    for (auto const& [screen, fits] : {std::pair{"480x800", true}, {"481x800", false}, {"1280x720", false}}) {
        probe.setVariable("OSP_SCREEN", screen);
        EXPECT_EQ(probe.run("0 quit") == 0, fits) << screen;
        // The message has to appear exactly when the start is refused.
        EXPECT_EQ(probe.output().find("OSP_SCREEN is too wide") == std::string::npos, fits);
    }
}
