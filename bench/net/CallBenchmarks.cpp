/*
 * Times posting a frame of calls and then running them on the same thread, through an RPC group
 * and through a locked queue of functions. One template drives both, so each class must offer a
 * drain and posting methods that take just an index. The calls end in a target that adds to a sum.
 */
#include "net/rpc/Addressable.h"
#include "net/rpc/groups/DeferredDirectCall.h"
#include "tests/support/memory/AllocationCounter.h"

#include <benchmark/benchmark.h>

#include <functional>
#include <mutex>
#include <queue>
#include <string>
#include <thread>

// Posted calls beside a mutex-guarded queue of std::function. An item is one call, posted and run.
namespace {

constexpr int callsPerFrame = 256;
constexpr char const* text = "a line of chat, as it might be typed";

struct Target : net::rpc::Addressable<Target> {
    void move(uint32_t finger, float x, float y) { sum += finger + static_cast<uint32_t>(x + y); }
    void say(uint32_t player, char const* line) { sum += player + line[0]; }

    RPC_METHOD(move);
    RPC_METHOD(say);

    uint64_t sum = 0;
};

class CallGroup {
public:
    CallGroup() { _target.attach(&_group); }

    void move(uint32_t finger) { _target.rpc_move(finger, 0.25f, 0.75f); }
    void say(uint32_t player) { _target.rpc_say(player, text); }
    void drain() { _group.processCalls(); }

private:
    std::byte _buffer[65536];
    // Members are destroyed in reverse order, so the target goes before the group it is attached
    // to, and the group before its buffer.
    net::rpc::groups::DeferredDirectCall _group{1, _buffer};
    Target _target;
};

class FunctionQueue {
public:
    void move(uint32_t finger) {
        _post([target = &_target, finger, x = 0.25f, y = 0.75f] { target->move(finger, x, y); });
    }

    void say(uint32_t player) {
        // The closure owns a copy of the text, so the posted call doesn't depend on the caller's
        // string.
        _post([target = &_target, player, line = std::string(text)] { target->say(player, line.c_str()); });
    }

    void drain() {
        {
            std::scoped_lock lock(_mutex);
            // The loop below leaves _taken empty, so the swap hands _posted an empty queue. The
            // calls then run without the lock, and one that posts again would wait for the next
            // drain.
            _posted.swap(_taken);
        }
        for (; !_taken.empty(); _taken.pop()) {
            _taken.front()();
        }
    }

private:
    void _post(std::function<void()> call) {
        std::scoped_lock lock(_mutex);
        _posted.push(std::move(call));
    }

    std::mutex _mutex;
    std::queue<std::function<void()>> _posted;
    std::queue<std::function<void()>> _taken;
    Target _target;
};

template <class Queue, auto Post>
void postAndDrain(benchmark::State& state) {
    // Locks are cheaper in a process that has never had a second thread, which the game is not.
    std::thread([] {}).join();
    Queue queue;
    auto const frame = [&] {
        for (uint32_t i = 0; i < callsPerFrame; ++i) {
            (queue.*Post)(i);
        }
        queue.drain();
    };
    for (auto _ : state) {
        frame();
    }
    state.SetItemsProcessed(state.iterations() * callsPerFrame);

    support::AllocationCounter allocations;
    // Counts one extra frame after the timed ones, when first-use allocations are past; 512
    // allocations would show as 2 per call.
    frame();
    state.counters["allocations/call"] = static_cast<double>(allocations.count()) / callsPerFrame;
}

BENCHMARK(postAndDrain<CallGroup, &CallGroup::move>)->Name("net/calls/numbers/group");
BENCHMARK(postAndDrain<FunctionQueue, &FunctionQueue::move>)->Name("net/calls/numbers/std::function");
BENCHMARK(postAndDrain<CallGroup, &CallGroup::say>)->Name("net/calls/text/group");
BENCHMARK(postAndDrain<FunctionQueue, &FunctionQueue::say>)->Name("net/calls/text/std::function");

} // namespace
