/*
 * Checks the Lua host as a whole: the behaviour of its Lua build, its error reporting, its
 * fixed-size heap, script loading, callstack printing and the debug renderer. A test usually
 * creates a LuaHost, runs a script whose asserts do the checking, and looks at the captured log or
 * the Lua stack afterwards. The host also sets up global state such as lua_instance and the module
 * manager, so command-line arguments and mounted folders must be in place before it is created.
 */
#include "debug/Renderer.h"
#include "debug/lua/Callstack.h"
#include "debug/lua/DebugInfoManager.h"
#include "lua/ModuleManager.h"
#include "lua/bind/Namespace.h"
#include "lua/system/Instance.h"
#include "tests/support/ScopedArguments.h"
#include "tests/support/files/MountedFolder.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/lua_host/LuaHost.h"
#include "tests/support/memory/PoolBalance.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST(LuaBuild, ComputesWithFloatsAndConvertsAlikeOnEveryTarget) {
    support::LuaHost lua;
    // As numbers are floats, 2^24 + 1 rounds back to 2^24. Formatting holds out-of-range values at
    // the nearest limit, so %x turns -1 into 0. NOT(5) clears bits 1 and 4 of the 15 that OR(3,
    // 12) gives, leaving 10, and color() limits 300 to 0xFF.
    EXPECT_TRUE(lua.run(R"(
        assert(2^24 + 1 == 2^24 and tostring(1 / 3) == '0.333333' and tostring(1234567) == '1.23457e+06')
        assert(string.format('%d %d %d', 1e10, -1e10, 0/0) == '2147483647 -2147483648 0')
        assert(string.format('%x %x', 1e10, -1) == 'ffffffff 0' and ('abc'):sub(-1e10, 1e10) == 'abc')
        assert(bitops.AND(bitops.NOT(5), bitops.OR(3, 12)) == 10 and bitops.XOR(6, 3) == 5)
        assert(color(1, 2, 300, 0) == 0x0102FF and sum(1, 2, 3.5) == 6.5)
    )"));
}

TEST(LuaBuild, RandomNumbersStayBelowOne) {
    support::LuaHost lua;
    // With this seed the C library's 99th draw is so large that the quotient rounds to 1 as a float.
    EXPECT_TRUE(lua.run("math.randomseed(618229) for _ = 1, 100 do assert(math.random() < 1) end"));
}

// Global because the hook is a plain function pointer and cannot capture.
std::vector<std::string> hookedErrors;

TEST(LuaBuild, TheErrorHookSeesRuntimeErrorsAfterTheMessageHandler) {
    support::LuaHost lua;
    auto const hook = [](lua_State* state, lua_Debug* event) {
        EXPECT_EQ(event->event, 5);
        EXPECT_EQ(event->currentline, -1);
        hookedErrors.push_back(lua_tostring(state, -1));
    };
    // 32 is 1 << 5, the mask for event 5, which standard Lua does not have. The hook gets the
    // message that the handler returned, hence "handled", and it also applies to coroutines
    // created later. A syntax error from loadstring does not reach it.
    lua_sethook(lua.state(), hook, 32, 0);
    EXPECT_TRUE(lua.run(R"(
        pcall(error, 'plain', 0)
        xpcall(function() return nil + 1 end, function() return 'handled' end)
        coroutine.resume(coroutine.create(function() error('in a coroutine', 0) end))
        assert(not loadstring('syntax error'))
    )"));
    EXPECT_THAT(hookedErrors, ElementsAre("plain", "handled", "in a coroutine"));
}

TEST(LuaHost, ReportsErrorsThroughTheScriptsLogOrElseTheEngines) {
    support::LuaHost lua;
    support::LogCapture log;
    lua::system::Instance const& host = *lua::system::lua_instance;

    EXPECT_FALSE(host.runChunk("error('first')", "=chunk"));
    EXPECT_FALSE(host.runChunk("no chunk", "=chunk"));
    EXPECT_TRUE(log.contains(ovs::MSG_FATAL, "chunk:1: first") && log.contains("'=' expected")) << log.text();

    log.clear();
    // Once a global logMessage exists, script errors go to it and the engine's log stays empty.
    // Removing the debug table shows that the traceback does not depend on it.
    ASSERT_TRUE(lua.run("debug = nil function logMessage(level, text) heard = level .. text end"));
    EXPECT_FALSE(host.runChunk("error('second')", "=chunk"));
    EXPECT_TRUE(lua.run("assert(heard:find('^0chunk:1: second\\nstack traceback'), heard)"));
    EXPECT_THAT(log.lines(), ElementsAre());

    // Doubling the string soon exhausts the heap. This error is expected in the engine's log even
    // though logMessage is still defined.
    EXPECT_FALSE(host.runChunk("local text = 'x' while true do text = text .. text end", "=chunk"));
    EXPECT_TRUE(log.contains(ovs::MSG_FATAL, "not enough memory")) << log.text();
    EXPECT_EQ(lua_gettop(lua.state()), 0);
}

TEST(LuaHost, PushesArgumentsOfEveryType) {
    support::LuaHost lua;
    ASSERT_TRUE(lua.run("function keep(...) kept = { ... } end"));
    lua::system::Instance const& host = *lua::system::lua_instance;
    // The function has to be on the stack before its arguments, and pcall is then told how many of
    // those there are.
    host.getGlobal("keep");
    host.pushNumber(1.5f);
    host.pushBoolean(false);
    host.pushString("text");
    EXPECT_TRUE(host.pcall(3, 0));
    EXPECT_TRUE(lua.run("assert(kept[1] == 1.5 and kept[2] == false and kept[3] == 'text')"));
}

TEST(LuaHostDeathTest, AnErrorThatNobodyCatchesEndsTheProgramWithItsText) {
    support::LuaHost lua;
    auto const fail = [&] {
        // Death tests match standard error, and fatal errors go to standard output.
        dup2(STDERR_FILENO, STDOUT_FILENO);
        lua_pushstring(lua.state(), "uncaught");
        lua_error(lua.state());
    };
    // The statement runs in a child process, so redirecting the output does not affect this one.
    // With no protected call around it, lua_error() ends in the panic handler.
    EXPECT_DEATH(fail(), "Fatal error: uncaught");
}

TEST(LuaHost, FailsCleanlyInEveryHeapThatIsTooSmall) {
    // Called before the balance starts, so that anything it sets up is not counted as left over.
    lua::system::stateClosingEvent();
    support::PoolBalance balance;
    unsigned heapBytes = 0;
    // Tries heaps of 0, 3000, 6000 bytes and so on until one is large enough. A failed start must
    // leave no state, and after term() no block of any attempt may remain.
    for (; !lua::system::init("/scripts", heapBytes); heapBytes += 3000) {
        ASSERT_EQ(lua::system::state(), nullptr);
        ASSERT_LT(heapBytes, 1'000'000u);
    }
    // Makes sure that several sizes failed first, as otherwise the cleanup after a failure would
    // hardly be tested.
    EXPECT_GT(heapBytes, 10'000u);
    lua::system::term();
    EXPECT_EQ(balance.liveBlocks(), 0u) << balance.report();
}

struct Ballast {
    char bytes[1000];
};

TEST(LuaHeap, HoldsThreeQuartersOfItsSizeHoweverMuchGarbageIsMade) {
    auto const registerBallast = [](lua_State* state) {
        lua::bind::Namespace(state).beginClass<Ballast>("Ballast").constructor<>();
    };
    // Each kind of garbage stresses the heap differently. The first, for example, copies a growing
    // string 1000 times, which adds up to about 13.5 million bytes although only the last copy is
    // needed.
    for (char const* makeGarbage : {
             "local text = '' for line = 1, 1000 do text = text .. 'twenty-eight letters a line' end",
             "for _ = 1, 10 do local list = {} for i = 1, 30000 do list[i] = i end end",
             "for i = 1, 100000 do local pair = { i, i } end",
             "for i = 1, 100000 do local text = 'text' .. i end",
             "for _ = 1, 10000 do assert(Ballast:new_local()) end",
         }) {
        support::LuaHost lua(registerBallast);
        // Keeps about 15 MB alive. Appending #kept makes each string different, as Lua would
        // otherwise store equal ones once.
        ASSERT_TRUE(lua.run("kept = {} while collectgarbage('count') < 15 * 1024 do "
                            "kept[#kept + 1] = ('x'):rep(900) .. #kept end"));
        for (int repeats = 0; repeats < 3; ++repeats) {
            ASSERT_TRUE(lua.run(makeGarbage)) << makeGarbage;
        }
    }
}

TEST(LuaHeap, StillHasRoomForALongListAfterLevelsOfSmallThingsAndLongTexts) {
    support::LuaHost const lua;
    // Up to 13 MB the list grows; beyond that a new thing replaces one at a scattered index, which
    // leaves holes of many sizes. Every 500th step needs a single block of over 60000 bytes, and
    // each level regrows its list from nothing after the previous one becomes garbage.
    EXPECT_TRUE(lua.run(R"(
        for level = 1, 4 do
            local kept = {}
            for i = 1, 60000 do
                local thing = i % 3 == 0 and ('x'):rep(i * 7 % 800) .. i or { i, { i } }
                local hasRoom = collectgarbage('count') < 13 * 1024
                kept[hasRoom and #kept + 1 or i * 31 % (#kept + 1) + 1] = thing
                if i % 500 == 0 then
                    local text = ('x'):rep(60000) .. i
                end
            end
        end
    )"));
}

/// Stands in for the heap's allocator, and has no room for anything.
struct FullHeap {
    lua_Alloc resize;
    void* heap;

    static void* onlyFree(void* self, void* block, size_t oldSize, size_t newSize) {
        auto const& [resize, heap] = *static_cast<FullHeap*>(self);
        // A new size of 0 means free and goes to the real allocator with its own heap pointer.
        // Everything else fails, even shrinking, which Lua normally expects to succeed.
        return newSize == 0 ? resize(heap, block, oldSize, 0) : nullptr;
    }
};

TEST(LuaHeap, IsCollectedWhileItIsTooFullToShrinkStacksAndTheStringTable) {
    support::LuaHost const lua;
    // With the collector stopped, the deep recursion leaves the coroutine with a large stack, and
    // the 10000 strings leave a large string table. Both are then ready to be shrunk by the next
    // collection.
    ASSERT_TRUE(lua.run(R"(
        collectgarbage('stop')
        local function climb(levels) return levels > 0 and 1 + climb(levels - 1) or 0 end
        resting = coroutine.create(function() climb(1000) coroutine.yield() awake = true end)
        coroutine.resume(resting)
        for i = 1, 10000 do local text = 'text' .. i end
    )"));
    auto const collect = [&] {
        lua_gc(lua.state(), LUA_GCCOLLECT, 0);
        return lua_gc(lua.state(), LUA_GCCOUNT, 0);
    };
    FullHeap full;
    full.resize = lua_getallocf(lua.state(), &full.heap);
    lua_setallocf(lua.state(), &FullHeap::onlyFree, &full);
    // Nothing can shrink during this collection. The next one, with the real allocator back, must
    // reach a lower count, and the coroutine must still be able to resume.
    int const unshrunk = collect();
    lua_setallocf(lua.state(), full.resize, full.heap);
    EXPECT_LT(collect(), unshrunk);
    EXPECT_TRUE(lua.run("assert(coroutine.resume(resting) and awake)"));
}

TEST(LuaHeap, IsCollectedInStepsHoweverShortThePause) {
    support::LuaHost const lua;
    // A pause of 25 percent is always exceeded already, so a new cycle starts as soon as one ends.
    // The proxy's finaliser counts a cycle and creates the next proxy. If cycles ran in one go
    // instead of in steps, the last 100 small allocations would complete far more than two.
    EXPECT_TRUE(lua.run(R"(
        collectgarbage('setpause', 25)
        local kept, cycles = {}, 0
        for i = 1, 10000 do kept[i] = { i } end
        local function countCycles()
            local proxy = newproxy(true)
            getmetatable(proxy).__gc = function() cycles = cycles + 1 countCycles() end
        end
        countCycles()
        for i = 1, 100 do kept[i] = { i } end
        assert(cycles < 3, cycles)
    )"));
}

TEST(LuaHost, TheDebuggingAllocatorIsChosenOnTheCommandLine) {
    // Must exist before the host, which picks its allocator when it starts.
    support::ScopedArguments const arguments("-luamm -memdebuglua");
    support::LuaHost lua;
    EXPECT_THAT(lua::system::getAllocatorPool()->getName(), HasSubstr("DebugBufferAllocator"));
    EXPECT_TRUE(lua.run("local list = {} for i = 1, 2000 do list[i] = { tostring(i) } end"));
}

TEST(ModuleManager, RunsEachScriptOnceAndFailsOnlyWhenItCannotBeLoaded) {
    support::MountedFolder data;
    // a.lua and b.lua import each other. The inner import of a.lua succeeds without running it
    // again, so the recursion ends and runs stays at 1. Each script receives its own name as its
    // argument, which b.lua stores in sawB.
    data.write("scripts/a.lua", "runs = (runs or 0) + 1 assert(loadAndImport('b.lua'))");
    data.write("scripts/b.lua", "loadAndImport('a.lua') sawB = ...");
    data.write("scripts/empty.lua", "");
    data.write("scripts/fails.lua", "error('at run time')");
    data.write("scripts/broken.lua", "this is not Lua");
    support::LuaHost lua;
    support::LogCapture log;

    for (auto [script, isLoaded] : {std::pair{"a.lua", true},
                                    {"a.lua", true},
                                    {"empty.lua", true},
                                    {"fails.lua", true},
                                    {"broken.lua", false},
                                    {"missing.lua", false},
                                    {"", false}}) {
        // A script that fails while running still counts as loaded; only one that cannot be read
        // or compiled gives false.
        EXPECT_EQ(lua::ModuleManager::instance()->loadAndImport(script, 1), isLoaded) << script;
    }
    EXPECT_TRUE(lua.run("assert(runs == 1 and sawB == 'b.lua' and not loadAndImport('missing.lua'))"));
    EXPECT_TRUE(log.contains("/scripts/fails.lua:1: at run time")) << log.text();
    EXPECT_TRUE(log.contains("cannot compile script /scripts/broken.lua")) << log.text();
    EXPECT_TRUE(log.contains("cannot read script /scripts/missing.lua")) << log.text();
    EXPECT_EQ(lua_gettop(lua.state()), 0);
}

void registerCallstackProbes(lua_State* state) {
    lua::bind::Namespace(state)
        .function("stack",
                  [](unsigned size) {
                      // The filler would show up in the result if the returned length covered
                      // bytes that were not written.
                      std::string text(size, '?');
                      text.resize(
                          debug::lua::DebugInfoManager::instance()->formatCallstack(text.data(), size));
                      return text;
                  })
        .function("logStack", [](bool asError) { debug::lua::logCallstack(asError); });
}

TEST(Callstack, ListsTheLevelsThatFitWhole) {
    support::LuaHost lua(registerCallstackProbes);
    // The extra parentheses prevent tail calls, which would remove inner and outer from the stack.
    // The first two lines take 15 bytes each, so both fit in 31 with the terminator, while 30 has
    // room for the first only.
    EXPECT_TRUE(lua.run(R"(function inner(size) return (stack(size)) end
        function outer(size) return (inner(size)) end
        assert(outer(2048) == '[C](-1):stack\r\ntest(1):inner\r\ntest(2):outer\r\ntest(3):(null)\r\n')
        assert(outer(31) == '[C](-1):stack\r\ntest(1):inner\r\n' and outer(30) == '[C](-1):stack\r\n')
    )"));
}

TEST(Callstack, IsLoggedAsAnErrorWhateverTheThreshold) {
    support::LogCapture log(ovs::MSG_FATAL);
    // Without a host there is no DebugInfoManager, and that is reported as an error even though
    // the threshold is set to fatal.
    debug::lua::logCallstack(true);
    EXPECT_THAT(log.texts(), ElementsAre("DebugInfoManager doesn't exist"));

    support::LuaHost lua(registerCallstackProbes);
    log.clear();
    EXPECT_TRUE(lua.run("logStack(false)"));
    EXPECT_THAT(log.lines(), ElementsAre());
    EXPECT_TRUE(lua.run("logStack(true)"));
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "); callstack: ") && log.contains("[C](-1):logStack\r"))
        << log.text();
}

TEST(DebugRenderer, DropsWhatDoesNotFitAndEmptiesEachFrame) {
    // Holds two commands, so the third one below is dropped and the first two stay. A text is cut
    // to 63 characters, and render() empties the list for the next frame.
    debug::Renderer renderer(2);
    renderer.addLine({0, 0, 0}, {1, 1, 1}, 0xFFFFFFFF);
    renderer.addText({0, 0, 0}, std::string(100, 'x').c_str(), 0xFFFFFFFF);
    renderer.addLine({0, 0, 0}, {1, 1, 1}, 0);
    ASSERT_EQ(renderer.commands().size(), 2u);
    EXPECT_EQ(renderer.commands()[1].text, std::string(63, 'x'));
    renderer.render();
    EXPECT_TRUE(renderer.commands().empty());
}

} // namespace
