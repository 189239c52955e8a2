/*
 * Times Lua code in the engine's state: method calls through the binding layer and through a
 * hand-written binding, table churn on two heaps, getters of bound classes, and frames that
 * collect garbage. All but the frame benchmark build their chunk with one helper and pass it to
 * another, which runs the chunk once and then calls the function it returned in each iteration.
 * The engine's state is shared through the system functions, so each benchmark that starts it also
 * ends it.
 */
#include "game/luabind/LuaBindings.h"
#include "lua/bind/Namespace.h"
#include "lua/system/Instance.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <ctime>
#include <numeric>
#include <string>
#include <vector>

// Each benchmark is a Lua chunk that returns the function to time. An item is one turn of that function's
// loop.
namespace {

constexpr unsigned heapBytes = 20 * 1024 * 1024;
constexpr int turns = 10'000;

struct Counter {
    int add(int amount) { return total += amount; }
    int total = 0;
};

void timeScript(benchmark::State& bench, lua_State* state, std::string const& chunk) {
    // On success the chunk's function is left on top of the stack; on failure the error message is
    // there instead.
    if (luaL_dostring(state, chunk.c_str())) {
        bench.SkipWithError(lua_tostring(state, -1));
        return;
    }
    for (auto _ : bench) {
        // lua_call pops the function and its argument, so a copy is pushed and the original stays
        // for the next iteration.
        lua_pushvalue(state, -1);
        lua_pushinteger(state, turns);
        lua_call(state, 1, 0);
    }
    bench.SetItemsProcessed(bench.iterations() * turns);
}

/// The host with the whole Lua API, and the class `Counter`.
struct Host {
    Host() {
        lua::system::init("/scripts", heapBytes);
        state = lua::system::state();
        registerLuaBindings(state);
        lua::bind::Namespace(state).beginClass<Counter>("Counter").constructor<>().method<&Counter::add>(
            "add");
    }
    ~Host() { lua::system::term(); }

    lua_State* state;
};

// The setup runs once, when the chunk does, and its locals live on as upvalues of the loop. With
// "local n = 0" and "n = n + 1" the chunk is "local n = 0 return function(turns) for i = 1, turns
// do n = n + 1 end end".
std::string loopOver(char const* setup, char const* turn) {
    return std::string(setup) + " return function(turns) for i = 1, turns do " + turn + " end end";
}

void LuaMethodCall_Layer(benchmark::State& bench) {
    Host const host;
    timeScript(bench, host.state, loopOver("local counter = Counter:new_local()", "counter:add(0)"));
}
BENCHMARK(LuaMethodCall_Layer);

/// The textbook binding: a metatable that is its own `__index`, and luaL_checkudata.
void LuaMethodCall_HandWritten(benchmark::State& bench) {
    Host const host;
    // The userdata stores only a pointer to this counter, which must therefore outlive the
    // script's calls.
    Counter counter;
    *static_cast<Counter**>(lua_newuserdata(host.state, sizeof(Counter*))) = &counter;
    luaL_newmetatable(host.state, "Counter");
    // lua_setfield pops this copy, so the metatable itself is still on top for the next field.
    lua_pushvalue(host.state, -1);
    lua_setfield(host.state, -2, "__index");
    lua_pushcfunction(host.state, [](lua_State* state) {
        Counter* const self = *static_cast<Counter**>(luaL_checkudata(state, 1, "Counter"));
        lua_pushinteger(state, self->add(static_cast<int>(luaL_checkinteger(state, 2))));
        return 1;
    });
    lua_setfield(host.state, -2, "add");
    lua_setmetatable(host.state, -2);
    lua_setglobal(host.state, "handWritten");
    timeScript(bench, host.state, loopOver("local counter = handWritten", "counter:add(0)"));
}
BENCHMARK(LuaMethodCall_HandWritten);

/// Keeps a few thousand small tables and strings alive, and replaces them in a scattered order.
std::string tableChurn() {
    // 37 and 4001 share no factor, so 4001 turns in a row fill each slot once: turn 1 writes slot
    // 37 and turn 109 writes slot 32. The table outlives a call, so later calls replace what
    // earlier ones left.
    return loopOver("local live = {}",
                    "live[i * 37 % 4001] = { x = i, y = i, name = 'n' .. i % 500, { i, i, i } }");
}

void LuaTableChurn_EngineHeap(benchmark::State& bench) {
    lua::system::init("/scripts", heapBytes);
    timeScript(bench, lua::system::state(), tableChurn());
    lua::system::term();
}
BENCHMARK(LuaTableChurn_EngineHeap);

void LuaTableChurn_Realloc(benchmark::State& bench) {
    // luaL_newstate takes its memory through the C library's realloc and free, unlike the engine's
    // state with its fixed heap size.
    lua_State* const state = luaL_newstate();
    luaL_openlibs(state);
    timeScript(bench, state, tableChurn());
    lua_close(state);
}
BENCHMARK(LuaTableChurn_Realloc);

/// In microseconds, whatever else the machine does.
double processorTime() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e6 + static_cast<double>(time.tv_nsec) / 1e3;
}

/// A frame of a script that keeps so many MB of small tables, and makes 20 KB of garbage.
void LuaFrame(benchmark::State& bench) {
    lua::system::init("/scripts", heapBytes);
    lua_State* const state = lua::system::state();
    // Lua counts in KB, so an argument of 6 fills until 6144. The global keeps those tables
    // reachable, while the returned function drops its 200 tables and asks for one collection
    // step.
    std::string const fill = "kept = {} while collectgarbage('count') < " + std::to_string(bench.range(0)) +
                             " * 1024 do kept[#kept + 1] = { #kept } end return function() for i = 1, 200 do "
                             "local place = { x = i, y = i } end collectgarbage('step') end";
    if (luaL_dostring(state, fill.c_str())) {
        bench.SkipWithError(lua_tostring(state, -1));
    }
    std::vector<double> times;
    for (auto _ : bench) {
        double const start = processorTime();
        lua_pushvalue(state, -1);
        lua_call(state, 0, 0);
        // The difference is taken before push_back runs, so growth of the vector is not part of a
        // sample.
        times.push_back(processorTime() - start);
    }
    std::ranges::sort(times);
    bench.counters["mean"] =
        std::accumulate(times.begin(), times.end(), 0.0) / static_cast<double>(times.size());
    // Needs the sorted order: of 20,000 samples it takes index 19,980, with 19 at or above it.
    bench.counters["slowest_of_1000"] = times[times.size() * 999 / 1000];
    lua::system::term();
}
BENCHMARK(LuaFrame)->Arg(1)->Arg(6)->Arg(12)->Arg(15)->Iterations(20'000)->Unit(benchmark::kMicrosecond);

void ProtocolGetter(benchmark::State& bench, char const* setup, char const* turn) {
    Host const host;
    timeScript(bench, host.state, loopOver(setup, turn));
}
BENCHMARK_CAPTURE(ProtocolGetter, LargestClass, "local m = playerstorage.PlayerDescr:new_local()",
                  "m:bonustimes()");
BENCHMARK_CAPTURE(ProtocolGetter, SmallestClass, "local m = traffic_proxy.Ping:new_local()", "m:val()");

} // namespace
