/*
 * Times a formatted log statement at two thresholds and, for comparison, one snprintf call that
 * produces a similar line. The sink and the log level are global, so logMessage saves both,
 * replaces them for the run and puts them back afterwards.
 */
#include "crt/Output.h"
#include "ovs/ext/HandyDebugTracer.h"
#include "tests/support/memory/AllocationCounter.h"

#include <benchmark/benchmark.h>

#include <cstdio>

namespace {

/// A whole log call, through the channel filter and the debugger line's format, short of the write itself.
void logMessage(benchmark::State& state, int threshold) {
    crt::ComponentUse<ovs::ext::HandyDebugTracer> const tracer;
    // An empty sink takes the finished line, so no output cost enters the time.
    auto const previousSink = crt::detail::setDebugOutputSink([](char const*, char const*) {});
    int const previousLevel = ovs::Log::level();
    ovs::Log::setLevel(threshold);

    // Counts over the whole loop, so the result is a total for the run and not a figure per call.
    support::AllocationCounter allocations;
    int voice = 0;
    for (auto _ : state) {
        OVS_LOG_REPORT("sound2") << "voice " << ++voice << " plays "
                                 << "fireball"
                                 << " at " << 0.75f;
    }
    // Read before the counters map is touched, since a new entry in it allocates too.
    auto const allocationCount = static_cast<double>(allocations.count());
    state.counters["allocations"] = allocationCount;

    ovs::Log::setLevel(previousLevel);
    crt::detail::setDebugOutputSink(previousSink);
}

void logBaselineSnprintf(benchmark::State& state) {
    char line[1024];
    int voice = 0;
    for (auto _ : state) {
        std::snprintf(line, sizeof line, "%s: %s> voice %d plays %s at %g\n", "Report    ", "sound2", ++voice,
                      "fireball", 0.75);
        // Keeps the compiler from dropping the formatting, as nothing else reads the line.
        benchmark::DoNotOptimize(line);
    }
}

} // namespace

BENCHMARK_CAPTURE(logMessage, delivered, ovs::MSG_REPORT);
BENCHMARK_CAPTURE(logMessage, belowThreshold, ovs::MSG_ERROR);
BENCHMARK(logBaselineSnprintf);
