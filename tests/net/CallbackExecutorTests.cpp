/*
 * Checks where and when member callbacks run: at once if posted on the executor's own thread, in
 * process() if a worker posted them. Journal records the values in running order, and its
 * witness's reference count tells how many callbacks still exist. Together they show callbacks
 * that are lost, reordered or never destroyed.
 */
#include "tests/net/NetTest.h"
#include "threadutil/CallbackExecutor.h"

#include <numeric>

namespace net::test {
namespace {

using threadutil::CallbackExecutor;

struct Journal {
    void note(int const& value, std::shared_ptr<int> const&) { values.push_back(value); }

    void post(CallbackExecutor& executor, int value) {
        executor.executeMemberInMainThread(this, &Journal::note, value, witness);
    }

    /// Each callback holds a copy of the witness.
    long liveCallbacks() const { return witness.use_count() - 1; }

    std::vector<int> values;
    std::shared_ptr<int> witness = std::make_shared<int>();
};

// How many callbacks fit the call buffer, at one entry header and one pointer apiece.
constexpr int queueCapacity =
    CallbackExecutor::callBufferSize / (rpc::groups::DeferredDirectCall::entryHeaderSize + sizeof(void*));

TEST(CallbackExecutor, RunsItsOwnThreadsCallbacksAtOnceAndAWorkersInOrderAtTheNextFrame) {
    cstl::ScopedSingleton<CallbackExecutor> executor(16384u);
    Journal journal;
    std::jthread([&] {
        for (int const value : {1, 2, 3}) {
            journal.post(*executor, value);
        }
    }).join();
    journal.post(*executor, 0);
    EXPECT_EQ(journal.values, std::vector({0}));
    executor->process();
    EXPECT_EQ(journal.values, std::vector({0, 1, 2, 3}));
    EXPECT_EQ(journal.liveCallbacks(), 0);
}

TEST(CallbackExecutor, PostsAndClosesWhileAWorkerWaitsForRoom) {
    cstl::ScopedSingleton<CallbackExecutor> executor(16384u);
    Journal journal;
    std::jthread worker([&] {
        for (int value = 1; value <= queueCapacity + 1; ++value) {
            journal.post(*executor, value);
        }
    });
    // One live callback more than the queue holds means that the worker has built its last one and
    // has no room for it.
    ASSERT_TRUE(waitUntil([&] { return journal.liveCallbacks() > queueCapacity; }));
    journal.post(*executor, 0);
    executor->close();
    worker.join();
    // The executor is closed by now, so -1 must not turn up in the journal.
    journal.post(*executor, -1);
    executor->process();

    // The worker's last callback was either accepted or came too late.
    journal.values.resize(std::max<size_t>(journal.values.size(), queueCapacity + 1));
    // The resize pads a journal that lost callbacks with zeros, which differ from the rising
    // sequence. With the last callback accepted the values run from 0 to queueCapacity + 1,
    // otherwise to queueCapacity.
    std::vector<int> expected(journal.values.size());
    std::iota(expected.begin(), expected.end(), 0);
    EXPECT_EQ(journal.values, expected);
    EXPECT_EQ(journal.liveCallbacks(), 0);
}

TEST(CallbackExecutor, DestroysWhatIsStillQueuedWithoutRunningIt) {
    Journal journal;
    {
        cstl::ScopedSingleton<CallbackExecutor> executor(16384u);
        // Posting from a worker keeps the callback queued; on the test thread it would run at
        // once.
        std::jthread([&] { journal.post(*executor, 1); }).join();
    }
    EXPECT_EQ(journal.values, std::vector<int>());
    EXPECT_EQ(journal.liveCallbacks(), 0);
}

} // namespace
} // namespace net::test
