/*
 * Compares emitting an event under two threading policies with a plain loop over stored functions.
 * Each benchmark connects its listeners first and then hands an emitting lambda to one shared
 * loop, so the setup stays out of both the time and the allocation count.
 */
#include "cstl/Event.h"
#include "tests/support/memory/AllocationCounter.h"

#include <benchmark/benchmark.h>

#include <vector>

// An emission to eight handlers, beside calling a vector of std::function. An item is one handler call.
namespace {

struct Listener {
    void onStep(float seconds) { elapsed += seconds; }

    float elapsed = 0;
};

constexpr size_t listenerCount = 8;

void measure(benchmark::State& state, auto emit) {
    support::AllocationCounter const allocations;
    for ([[maybe_unused]] auto iteration : state) {
        emit(0.5f);
        // Makes the compiler treat the listeners' sums as read by others, so it can't drop the
        // handler calls.
        benchmark::ClobberMemory();
    }
    // Read before the counter is stored, because adding an entry to the counters may itself
    // allocate.
    size_t const count = allocations.count();
    state.counters["allocations"] = static_cast<double>(count);
    state.SetItemsProcessed(state.iterations() * listenerCount);
}

void emitThroughFunctions(benchmark::State& state) {
    Listener listeners[listenerCount];
    std::vector<std::function<void(float)>> handlers;
    for (Listener& listener : listeners) {
        handlers.emplace_back(std::bind_front(&Listener::onStep, &listener));
    }
    measure(state, [&](float seconds) {
        for (auto const& handler : handlers) {
            handler(seconds);
        }
    });
}

template <class Policy>
void emitThroughEvent(benchmark::State& state) {
    Listener listeners[listenerCount];
    cstl::Event1<float, Policy> event;
    for (Listener& listener : listeners) {
        event.connect(&listener, &Listener::onStep);
    }
    measure(state, [&](float seconds) { event.emit(seconds); });
}

BENCHMARK(emitThroughFunctions);
BENCHMARK(emitThroughEvent<cstl::PolicyMultithreadUnsafe>);
BENCHMARK(emitThroughEvent<cstl::PolicyMultithreadCriticalSection>);

} // namespace
