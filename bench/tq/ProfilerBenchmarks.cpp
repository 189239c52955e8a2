/*
 * Compares an empty loop with one that makes a trace scope, then times Tracer::enter from eight
 * threads at once for several stream modes. The recorded data goes through a pipe that ends in
 * /dev/null.
 */
#include "tq/Transport.h"
#include "trace/Tracer.h"

#include <benchmark/benchmark.h>

#include <cstdio>

namespace {

using tq::transport::ModeId;

/// Costs what a capture file does, without filling the disk.
struct DiscardingFile final : tq::transport::Pipe {
    ~DiscardingFile() override { std::fclose(file); }
    void write(cstl::Bytes bytes) override { std::fwrite(bytes.data(), 1, bytes.size(), file); }
    void flush() override { std::fflush(file); }

    std::FILE* file = std::fopen("/dev/null", "wb");
};

void profilerScopeOff(benchmark::State& state) {
    for (auto _ : state) {
        tq::trace::Scope const scope;
        // The baseline loop makes the same call, so the difference between the two results is the
        // scope's own cost.
        benchmark::ClobberMemory();
    }
}

void profilerScopeBaselineNone(benchmark::State& state) {
    for (auto _ : state) {
        benchmark::ClobberMemory();
    }
}

void profilerRecord(benchmark::State& state, ModeId mode) {
    static DiscardingFile pipe;
    // One thread begins and ends the stream for all eight. The benchmark loop holds every thread
    // at its start and its end, so none records before the stream begins or after it ends.
    if (state.thread_index() == 0) {
        beginStream(mode, pipe);
    }
    for (auto _ : state) {
        tq::trace::Tracer::enter(&state);
    }
    if (state.thread_index() == 0) {
        tq::transport::endStream();
    }
}

BENCHMARK(profilerScopeOff);
BENCHMARK(profilerScopeBaselineNone);
BENCHMARK_CAPTURE(profilerRecord, bif, ModeId::Bif)->Threads(8)->UseRealTime();
BENCHMARK_CAPTURE(profilerRecord, bi, ModeId::Bi)->Threads(8)->UseRealTime();
BENCHMARK_CAPTURE(profilerRecord, ai, ModeId::Ai)->Threads(8)->UseRealTime();
BENCHMARK_CAPTURE(profilerRecord, aa, ModeId::Aa)->Threads(8)->UseRealTime();

} // namespace
