/*
 * Checks the functions that build pools: which monitor and debug wrappers the command line adds,
 * how large a buffer becomes, who owns the memory and what a handle holds after a failure.
 * ScopedArguments must be in place before a pool is created, since wrappers are chosen at
 * creation. chainOf() then turns the chain into one string to compare.
 */
#include "mem/pools/BufferPool.h"
#include "mem/pools/DebugPool.h"
#include "mem/pools/FixedSizePool.h"
#include "mem/pools/NullPool.h"
#include "tests/mem/PoolFixtures.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/log/OutputCapture.h"
#include "tests/support/memory/PoolBalance.h"

#include <gmock/gmock.h>

namespace {

using namespace mem;
using namespace mem::pools;
using namespace testing;
using support::bufferPool;
using support::ScopedArguments;

/// The names of a chain's pools, from the outside in.
std::string chainOf(PoolPtr const& pool) {
    Pool* const host = hostOf(*pool);
    return pool->getName() + (host ? " " + chainOf(PoolPtr(host)) : "");
}

class CreatePool : public Test {
protected:
    support::OutputCapture _output;
    PoolPtr _pool;
};

TEST_F(CreatePool, TheCommandLineChoosesWrappersByNamePrefix) {
    // The text after -md or -mm must be a prefix of the pool's name in the same case: "l" fits
    // "lua", while "lua-buffer" is too long and "LUA" differs. An empty text fits too. The monitor
    // lies outside the debug wrapper, and -membreak alone adds neither.
    std::pair<char const*, char const*> const cases[] = {
        {"", "lua-buffer"},
        {"-md", "lua-debug lua-buffer"},
        {"-memdebuglu", "lua-debug lua-buffer"},
        {"-mm", "lua-monitor lua-buffer"},
        {"-memmonitorlua -mdl", "lua-monitor lua-debug lua-buffer"},
        {"-memmonitorCallback -mdlua-buffer -mdLUA -membreak(lua;size=1)", "lua-buffer"},
    };
    for (auto const& [arguments, chain] : cases) {
        ScopedArguments const scope(arguments);
        EXPECT_EQ(chainOf(bufferPool(1000, "lua")), chain) << arguments;
    }
}

TEST_F(CreatePool, DebuggingEnlargesABuffer) {
    constexpr size_t headers = 64;
    ScopedArguments const scope("-md");
    // The totals are about 2, 1.7, 1.5, 1.3 and 1.2 times the request, so the factor falls as the
    // size grows: 4097 * 1.7 = 6964.9 appears as 6964.
    for (auto const& [asked, managed] : {std::pair<size_t, size_t>{4096, 8192},
                                         {4097, 6964},
                                         {10241, 15360},
                                         {51201, 66560},
                                         {200000, 240000}}) {
        EXPECT_EQ(static_cast<BufferPool&>(innermost(*bufferPool(asked))).getFreeSize() + headers, managed);
    }
}

TEST_F(CreatePool, TakesOneHostBlockAndReturnsItWithTheLastPoolOfTheChain) {
    PoolPtr const host = bufferPool(8192);
    ScopedArguments const scope("-md -mm");
    support::PoolBalance balance(host);
    createBufferPool(_pool, "inner", 1000, host, true);
    EXPECT_EQ(balance.liveBlocks(), 1u);

    // A handle to the innermost pool must keep the shared block alive after the wrappers' last
    // handle is gone.
    PoolPtr inner(&innermost(*_pool));
    _pool.reset();
    EXPECT_EQ(balance.liveBlocks(), 1u);
    EXPECT_TRUE(inner.isUnique());
    inner.reset();
    EXPECT_EQ(balance.liveBlocks(), 0u);
    EXPECT_TRUE(host.isUnique());
}

TEST_F(CreatePool, FailureGivesTheEmptyHandle) {
    PoolPtr const none(&NullPool::defaultInstance);
    PoolPtr const& heap = defaultPool();
    SizeClassConfig const config{64, 8};
    ScopedArguments const scope("-mm");
    // The causes of failure are a size below the minimum of 80, a size near the limit, a block
    // count whose product is too large, and a host that gives no memory.
    std::function<void()> const attempts[] = {
        [&] { createBufferPool(_pool, "p", 79, heap, false); },
        [&] { createBufferPool(_pool, "p", impossibleSize - 8, heap, false); },
        [&] { createBufferPool(_pool, "p", 1000, none, true); },
        [&] { createFixedSizePool(_pool, "p", 10, 8, none); },
        [&] { createFixedSizePool(_pool, "p", impossibleSize / 8 + 2, 8, heap); },
        [&] { createMultiFixedSizePool(_pool, "p", none, &config, 1); },
        [&] { createTrackingPool(_pool, "p", 1, none); },
        [&] { privatizePool(_pool, "p", none); },
    };
    for (auto const& attempt : attempts) {
        // A valid handle goes in first, so the check proves that the call cleared it.
        _pool = heap;
        attempt();
        EXPECT_EQ(_pool, PoolPtr::nullPoolPtr) << "attempt " << &attempt - attempts;
    }
}

TEST_F(CreatePool, ACallersBufferMustLeaveThePoolItsMinimum) {
    alignas(8) std::byte buffer[512];
    size_t size = 0;
    while (!_pool && size < sizeof(buffer)) {
        createBufferPool(_pool, "inside", buffer, ++size, false);
    }
    EXPECT_EQ(size, sizeof(BufferPool) + 80);
    EXPECT_NE(_pool->allocate(16, 4), nullptr);
    // The pool lives in the local buffer but _pool outlives this function, so the handle must be
    // dropped here.
    _pool.reset();
}

TEST_F(CreatePool, AFixedSizePoolHasExactlyItsBlocks) {
    support::LogCapture log;
    createFixedSizePool(_pool, "nodes", 10, 6, defaultPool());
    EXPECT_EQ(chainOf(_pool), "nodes-fixed");
    EXPECT_EQ(static_cast<FixedSizePool&>(*_pool).getBlockCount(), 10u);
    EXPECT_THAT(log.texts(),
                ElementsAre(MatchesRegex(
                    R"(create pool: fixed size pool: 'nodes' \(10\*8=80 bytes\) allocates [0-9]+ )"
                    R"(bytes from host pool: 'sys-ovsdefault' \{mem::pools::CrtPool\})")));
}

TEST_F(CreatePool, PrivatizingWrapsOnlyOnRequestAndNeverDebugsTwice) {
    PoolPtr const host = bufferPool(4096, "host");
    privatizePool(_pool, "a", host);
    EXPECT_EQ(_pool, host);

    ScopedArguments const scope("-md -mm");
    support::LogCapture log;
    // The same handle is both host and result, so the call must not lose the host while replacing
    // it. The second call finds a debug wrapper in the chain and adds just a monitor.
    privatizePool(_pool, "a", _pool);
    privatizePool(_pool, "b", _pool);
    EXPECT_EQ(chainOf(_pool), "b-monitor a-monitor a-debug host-buffer");
    EXPECT_TRUE(log.contains(ovs::MSG_REPORT, "privatize pool: 'b' allocates "));
}

TEST_F(CreatePool, MembreakReachesTheNamedPoolsDebugWrapper) {
    // Arguments count from 1. The second to fourth are malformed and only reported, the fifth
    // names another pool, and the number 0 in the last leaves 42 in place.
    ScopedArguments const scope("-md -membreakx -membreak(p;size=1 -membreak(p) -membreak(pp;size=2) "
                                "-membreak(p;address=0x1000,number=42) -membreak(p;number=0)");
    _pool = bufferPool(1000, "p");
    DebugPool::BreakSettings const& settings = DebugPool::cast(*_pool)->getBreakSettings();
    EXPECT_EQ(settings.address, 4096u);
    EXPECT_EQ(settings.number, 42u);
    EXPECT_EQ(settings.size, std::nullopt);
    EXPECT_EQ(_output.text(), "missing '(' in argument 2\n"
                              "missing ')' in argument 3\n"
                              "destination not closed by ';' in argument 4\n");
}

} // namespace
