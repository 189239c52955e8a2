/*
 * Checks that work handed to a Manager waits for its timer tick, and that an AsyncCaller loses its
 * finished thread through such a tick. The test thread calls OnTimer itself and so decides when a
 * clean-up takes effect. Permits hold a caller's thread inside its function until the test lets it
 * go.
 */
#include "tests/net/NetTest.h"
#include "thread/CountedCondition.h"
#include "threadutil/AsyncCaller.h"
#include "threadutil/Manager.h"

namespace net::test {
namespace {

using threadutil::AsyncCaller;
using threadutil::Manager;

void increment(void volatile* counter) {
    ++*static_cast<int*>(const_cast<void*>(counter));
}

TEST(ThreadManager, RunsUpToItsCapacityAtEachTickAndTheRestWhenItEnds) {
    int counter = 0;
    Manager::post(increment, &counter);
    {
        cstl::ScopedSingleton<Manager> manager;
        EXPECT_EQ(manager->getPriority(), 1);
        std::jthread([&] {
            for (int i = 0; i < 200; ++i) {
                Manager::post(increment, &counter);
            }
        }).join();
        EXPECT_EQ(counter, 0);
        manager->OnTimer(0);
        EXPECT_EQ(counter, 128);
        Manager::post([](void volatile* argument) { Manager::post(increment, argument); }, &counter);
    }
    // 129 is the tick's 128 plus the one increment that the last callback posts during teardown;
    // the other 72 of the 200, and the post made before the manager existed, add nothing.
    EXPECT_EQ(counter, 129);
}

TEST(AsyncCaller, RestartsOnlyWhenFinishedAndIsNotHitByItsEarlierThreadsCleanUp) {
    cstl::ScopedSingleton<Manager> manager;
    thread::CountedCondition permits;
    std::atomic<int> runs = 0;
    AsyncCaller caller([&] {
        permits.wait();
        ++runs;
    });
    EXPECT_TRUE(caller.start());
    EXPECT_FALSE(caller.start());
    permits.post();
    // Success means that the first run is over, though its clean-up may still be queued when the
    // second thread starts.
    ASSERT_TRUE(waitUntil([&] { return caller.start(); }));

    manager->OnTimer(0);
    EXPECT_TRUE(caller.hasThread());
    permits.post();
    EXPECT_TRUE(waitUntil([&] {
        manager->OnTimer(0);
        return !caller.hasThread();
    }));
    EXPECT_EQ(runs, 2);
}

TEST(AsyncCaller, LeavesNoCleanUpBehindForTheNextCallerAtItsAddress) {
    cstl::ScopedSingleton<Manager> manager;
    thread::CountedCondition permits;
    std::optional<AsyncCaller> caller;
    caller.emplace([] {}).start();
    // The optional reuses its storage, so a clean-up left by the first caller would find this live
    // thread at the same address.
    caller.emplace([&] { permits.wait(); }).start();
    manager->OnTimer(0);
    EXPECT_TRUE(caller->hasThread());
    permits.post();
}

} // namespace
} // namespace net::test
