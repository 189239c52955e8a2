/*
 * Attaches tracers to the log and compares what reaches a file, standard output or the debugger. A
 * tracer added by hand is removed by hand before it is destroyed, while others join and leave by
 * themselves. The fixture's capture opens the log down to debug level, so that any further
 * filtering is the tracer's own.
 */
#include "ovs/ConsoleTracers.h"
#include "ovs/LogTracerFile.h"
#include "ovs/ext/HandyDebugTracer.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/log/OutputCapture.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tests/support/temp_folder/TempFolder.h"

#include <gmock/gmock.h>

#include <cstring>

using namespace ovs;
using ext::HandyDebugTracer;
using testing::EndsWith;
using testing::MatchesRegex;

namespace {

class Tracer : public testing::Test {
protected:
    std::string fileText() const { return folder.read("log.txt"); }

    support::LogCapture threshold{MSG_DEBUG};
    support::OutputCapture output;
    support::TempFolder folder;
    // Must stay below the folder, from which it is initialized.
    std::string const path = folder.path("log.txt");
};

} // namespace

TEST_F(Tracer, UnbufferedFileReceivesEveryLineAtOnce) {
    // A buffer size of 0 means no waiting, so the lines can be read while the file is still open.
    LogTracerFile file(path.c_str(), 0);
    Log::addTracer(&file);
    OVS_LOG_ERROR("net") << "one\ntwo";
    EXPECT_THAT(fileText(), MatchesRegex("#[0-9]+:[0-9]+\t    Report\tOVS\tNone:0\t"
                                         "ORVEL Studio log system: started at [0-9]+\r\n"
                                         "#[0-9]+:[0-9]+\t     Error\tnet\tNone:0\tone\r\n"
                                         "#[0-9]+:[0-9]+\t     Error\tnet\tNone:0\ttwo\r\n"));
    Log::removeTracer(&file);
}

TEST_F(Tracer, StandardOutputGetsTheLinesAndOnlyWhenVerboseTheNotices) {
    auto const printed = [](bool verbose) {
        testing::internal::CaptureStdout();
        {
            LogTracerSimpleCout tracer(verbose);
            Log::addTracer(&tracer);
            OVS_LOG_ERROR("net") << "one";
            // Called directly, without a real nested message. Its warning appears in both modes,
            // unlike the notices about creation and registration.
            tracer.onNestedMessage();
            Log::removeTracer(&tracer);
        }
        return testing::internal::GetCapturedStdout();
    };
    std::string const lines = "[0-9]+ \\[net\\]: <Error>: None\\(0\\): one\n"
                              "LOG_TRACER_SIMPLE_COUT::warning: second log message received while tracing\n";
    EXPECT_THAT(printed(false), MatchesRegex(lines));
    EXPECT_THAT(printed(true), MatchesRegex(">>> [A-Z_]+ created >>>\n>>> [A-Z_]+ registred >>>\n" + lines +
                                            "<<< [A-Z_]+ unregistered <<<\n<<< [A-Z_]+ destroyed <<<\n"));
}

TEST_F(Tracer, OneThatJoinsByItselfAlsoLeavesByItself) {
    std::optional<LogTracerPrintf> tracer(std::in_place, true);
    OVS_LOG_ERROR("net") << "one";
    tracer.reset();
    std::memset(static_cast<void*>(&tracer), 0, sizeof(tracer)); // Calling it would crash from here on.
    OVS_LOG_ERROR("net") << "two";
    // The fixture's capture is still attached, which proves that the message went through the
    // chain after the tracer had left.
    EXPECT_TRUE(threshold.contains("two"));
}

TEST_F(Tracer, BufferedFileIsWrittenWhenFullFatalOrClosed) {
    LogTracerFile file(path.c_str(), 256);
    Log::addTracer(&file);
    OVS_LOG_ERROR("") << "waits";
    EXPECT_EQ(fileText(), "");
    // A level below the fatal one counts as fatal and forces the waiting text out.
    OVS_LOG(-3, "") << "urgent";
    EXPECT_THAT(fileText(), EndsWith("     Fatal\t\tNone:0\turgent\r\n"));
    // More than the 256 bytes of the buffer, so the text is written at once, but its line end
    // waits there until the tracer is removed.
    OVS_LOG_ERROR("") << std::string(300, 'x');
    EXPECT_THAT(fileText(), EndsWith("\t" + std::string(300, 'x')));
    Log::removeTracer(&file);
    EXPECT_THAT(fileText(), EndsWith("x\r\n"));
}

TEST_F(Tracer, ChannelsHaveLevelsOfTheirOwn) {
    {
        crt::ComponentUse<HandyDebugTracer> tracer;
        // Dropped by the tracer, since "sound2" has no level of its own yet. The level set next
        // outlasts the change of the default, so "included" passes while the warning from "gm"
        // does not.
        OVS_LOG_DEBUG("sound2") << "below the default";
        tracer->setModuleLevel("sound2", MSG_DEBUG);
        tracer->setDefaultLevel(MSG_ERROR);
        OVS_LOG_DEBUG("sound2") << "included";
        OVS_LOG_WARNING("gm") << "below the new default";
        OVS_LOG_ERROR("gm") << "grave";
    }
    OVS_LOG_FATAL("gm") << "after the last use";
    EXPECT_EQ(output.text(), "Debug     : sound2> included\nError  ###: gm> grave\n");
}

TEST_F(Tracer, LongDebuggerLinesEndInDots) {
    crt::ComponentUse<HandyDebugTracer> tracer;
    OVS_LOG_ERROR("gm") << std::string(2000, 'x');
    // The 1023 characters include the level, the channel, the two dots and the newline.
    EXPECT_EQ(output.text().size(), 1023u);
    EXPECT_THAT(output.text(), EndsWith("x..\n"));
}

TEST(TracerChain, ALogCallAllocatesNothing) {
    support::TempFolder folder;
    support::OutputCapture output;
    crt::ComponentUse<HandyDebugTracer> tracer;
    // A buffer of 64 bytes is small enough for the messages below to fill it, so writing to the
    // file is covered too.
    LogTracerFile file(folder.path("log.txt").c_str(), 64);
    Log::addTracer(&file);

    // Created last, so that opening the file and starting the tracer are not counted.
    support::AllocationCounter allocations;
    // The operands cover text, numbers and a pointer; a std::string here could allocate by itself
    // and spoil the count.
    OVS_LOG_FATAL("test") << "two\nlines " << 1 << 0.5 << &file
                          << std::string_view("long enough to fill the buffer");
    logF(MSG_FATAL, "%d", 2);
    EXPECT_EQ(allocations.count(), 0u) << allocations.report();
    Log::removeTracer(&file);
}
