/*
 * Counts how often the process gives up the processor while its audio output is either long done
 * with a sound or still playing one. SilenceWakeUps plays a sound of silence, waits three seconds
 * and compares two readings of wakeUps around three more.
 */
#include "platform/host/Session.h"
#include "platform/media/AudioOutput.h"

#include <benchmark/benchmark.h>

#include <sys/resource.h>

namespace {

// Voluntary context switches of the whole process since it started, which stand for the times a
// thread went to sleep. Only differences are of use.
long wakeUps() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_nvcsw;
}

/// How often a second the process wakes up some seconds after a sound and, as the baseline, while it plays
/// silence, which keeps the device open.
void SilenceWakeUps(benchmark::State& state, bool keepsPlaying) {
    constexpr int sampleRate = platform::AudioOutput::sampleRate;
    constexpr int minute = 60;
    platform::Session& session = platform::Session::instance();
    auto const never = [] { return false; };

    platform::AudioOutput output;
    // A minute of samples outlasts the six seconds of the run, whereas a single sample is over at
    // once.
    platform::Sound const silence{sampleRate, 1,
                                  std::vector<std::int16_t>(keepsPlaying ? minute * sampleRate : 1)};
    output.play({.owner = &output, .sound = std::make_shared<platform::Sound>(silence), .onEnd = [] {}});
    session.runUntil(never, std::chrono::seconds(3));
    for (auto _ : state) {
        constexpr std::chrono::seconds duration(3);
        long const before = wakeUps();
        session.runUntil(never, duration);
        state.counters["wake_ups_per_second"] =
            static_cast<double>(wakeUps() - before) / static_cast<double>(duration.count());
    }
}

BENCHMARK_CAPTURE(SilenceWakeUps, AfterASound, false)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(SilenceWakeUps, DeviceOpen, true)->Iterations(1)->Unit(benchmark::kMillisecond);

} // namespace
