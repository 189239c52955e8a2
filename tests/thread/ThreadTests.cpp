/*
 * Checks the thread layer with real threads: their life cycle, names and stacks, locks and
 * wake-ups, per-thread values, a service that owns running threads, sleeping and the clock. Many
 * tests put their work into a Task and run it through a runner from threadFor. Latches, atomics
 * and waitUntil hold threads at known points. A runner is given just a pointer to its Task, so the
 * Task has to be declared first and outlive it.
 */
#include "crt/Output.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/memory/PoolBalance.h"
#include "thread/Clock.h"
#include "thread/LocalStorage.h"
#include "thread/Semaphore.h"
#include "thread/Service.h"

#include <gmock/gmock.h>

#include <csignal>
#include <functional>
#include <latch>
#include <thread>

namespace {

using namespace thread;
using support::waitUntil;
using State = ThreadObject::State;

struct Task : Runnable {
    explicit Task(std::function<void()> body) : body(std::move(body)) {}
    void run() override { body(); }

    std::function<void()> body;
};

RunnableRunner threadFor(Task& task, char const* name = nullptr) {
    return RunnableRunner(&task, Priority::current(), StackSize(StackSize::minimumBytes), name);
}

TEST(ThreadObject, RunsOnceAndIsWaitedFor) {
    std::latch mayFinish(1);
    int runs = 0;
    // Begins without a body, because the body refers to the runner and the runner needs the task
    // to be built.
    Task task(nullptr);
    RunnableRunner runner = threadFor(task);
    task.body = [&] {
        EXPECT_TRUE(runner.isCurrentThread());
        // A thread that waits for itself has to get through at once, or it would hang here for
        // ever.
        runner.wait();
        mayFinish.wait();
        ++runs;
    };
    runner.wait();
    EXPECT_EQ(runner.getState(), State::Created);

    EXPECT_TRUE(runner.start());
    EXPECT_FALSE(runner.start());
    EXPECT_FALSE(runner.isCurrentThread());
    EXPECT_EQ(runner.getState(), State::Running);
    mayFinish.count_down();
    runner.wait();
    EXPECT_EQ(runs, 1);
    EXPECT_EQ(runner.getState(), State::Finished);
    EXPECT_FALSE(runner.start());
}

TEST(ThreadObject, MayBeFreedTheMomentItIsSeenFinished) {
    Task task([] {});
    for (int round = 0; round < 200; ++round) {
        auto const runner = std::make_unique<RunnableRunner>(&task, Priority::current(), StackSize(1 << 16));
        ASSERT_TRUE(runner->start());
        // Polls the state instead of calling wait(), then frees the runner straight away. A thread
        // that touched its object after setting Finished would use freed memory, and 200 rounds
        // give that a chance to show.
        while (runner->getState() != State::Finished) {
            std::this_thread::yield();
        }
    }
}

TEST(ThreadObject, DestroyingARunningOneWarnsAndWaits) {
    // Static because the sink is a lambda without captures and a local class cannot use the
    // function's automatic variables.
    static std::latch entered(1);
    static std::atomic<bool> warned = false;
    static bool finished = false;
    struct Careless : ThreadObject {
        using ThreadObject::ThreadObject;
        void run() override {
            entered.count_down();
            // Holds run() open until the warning is out, so the destructor must warn first and
            // wait afterwards. In the other order this would last until waitUntil gives up.
            EXPECT_TRUE(waitUntil([] { return warned.load(); }));
            finished = true;
        }
    };
    auto const previous = crt::detail::setDebugOutputSink([](char const*, char const* text) {
        EXPECT_THAT(text, testing::StartsWith("WARNING: thread's run() method is not finished"));
        warned = true;
    });
    {
        Careless careless(Priority::current(), StackSize(1 << 16));
        careless.start();
        entered.wait();
    }
    crt::detail::setDebugOutputSink(previous);
    EXPECT_TRUE(finished);
}

TEST(ThreadObject, CorrectsItsNameAndStackSize) {
    uint32_t realStack = 0;
    Task task([&] { realStack = StackSize::current().bytes(); });
    EXPECT_STREQ(threadFor(task).getName(), "<unnamed>");
    EXPECT_EQ(threadFor(task, std::string(40, 'n').c_str()).getName(), std::string(27, 'n'));

    support::LogCapture log;
    EXPECT_EQ(StackSize(1000).bytes(), 16384u);
    // The temporary runner is destroyed at the end of this statement and its destructor waits for
    // the thread, so realStack is filled in by the next line.
    threadFor(task).start();
    EXPECT_GE(realStack, 1u << 20) << "the system's libraries need more than was asked for";
    EXPECT_THAT(log.texts(),
                testing::ElementsAre("stack size asked is less that minimal required: 1000 < 16384"));
}

TEST(Semaphore, ReleasesExactlyTheThreadsThatWait) {
    Semaphore gate;
    // With nobody waiting this must have no effect: a stored signal would let threads through
    // early and upset the counts below.
    gate.signalAll();

    std::atomic<int> passes = 0;
    Task task([&] {
        for (int round = 0; round < 50; ++round) {
            gate.wait();
            ++passes;
        }
    });
    RunnableRunner runners[] = {threadFor(task), threadFor(task), threadFor(task)};
    for (RunnableRunner& runner : runners) {
        runner.start();
    }
    for (int round = 0; round < 50; ++round) {
        // The waiter count has to drop with the signal itself, not when the threads wake.
        // Otherwise round 1 could still see the three old waiters before passes has reached 3.
        EXPECT_TRUE(waitUntil([&] { return gate.getWaiterCount() == 3; }));
        EXPECT_EQ(passes, 3 * round);
        gate.signalAll();
    }
}

TEST(CriticalSection, IsRecursiveAndKeepsOthersOut) {
    CriticalSection section;
    ScopedLock const outer(section);
    { ScopedLock const inner(section); }
    // Asked from another thread, because the owner would get in again. It also shows that the end
    // of inner left outer locked.
    std::thread([&] { EXPECT_FALSE(section.tryLock()); }).join();
}

TEST(Condition, ATimedWaitEndsOnTimeOrOnItsState) {
    CriticalSection section;
    Condition changed;
    bool ready = false;
    Task task([&] {
        ScopedLock const lock(section);
        ready = true;
        changed.signal();
    });
    RunnableRunner runner = threadFor(task);

    // Held before the thread starts, so the task can set ready only while waitFor has let go of
    // the section, and its signal cannot come too early.
    ScopedLock const lock(section);
    int64_t const start = timer::getMicroseconds();
    EXPECT_FALSE(changed.waitFor(section, 20, [&] { return ready; }));
    EXPECT_GE(timer::getMicroseconds() - start, 20'000);
    runner.start();
    EXPECT_TRUE(changed.waitFor(section, 100'999, [&] { return ready; }));
}

TEST(LocalStorage, HoldsOneValueForEachThread) {
    unsigned slot = LocalStorage::allocSlot();
    ASSERT_NE(slot, LocalStorage::INVALID_SLOT_INDEX);
    LocalStorage::setValue(slot, &slot);
    std::thread([&] { EXPECT_EQ(LocalStorage::getValue(slot), nullptr); }).join();
    EXPECT_EQ(LocalStorage::getValue(slot), &slot);
    LocalStorage::freeSlot(slot);
}

TEST(Service, FreesFinishedThreadsAndSparesRunningOnes) {
    for (bool const collectsByItself : {false, true}) {
        std::latch mayFinish(1);
        Task quick([] {});
        Task slow([&] { mayFinish.wait(); });
        support::PoolBalance balance;
        {
            Service service(mem::defaultPool(), collectsByItself);
            // The two quick threads end and are freed, leaving the slow one with the single live
            // block. Its latch opens before the service is destroyed, which then has to give back
            // that block too.
            for (Task* task : {&quick, &slow, &quick}) {
                EXPECT_TRUE(service.executeAsync(task));
            }
            EXPECT_TRUE(waitUntil([&] {
                if (!collectsByItself) {
                    service.collect();
                }
                return service.getThreadCount() == 1;
            }));
            EXPECT_EQ(balance.liveBlocks(), 1u);
            mayFinish.count_down();
        }
        EXPECT_EQ(balance.liveBlocks(), 0u);
    }
}

TEST(Sleep, LastsItsWholeTimeDespiteSignals) {
    struct sigaction action = {};
    // Without a handler SIGUSR1 would end the process. This one does nothing, but each signal can
    // interrupt the system call under the sleep, which then has to go on for the time left.
    action.sa_handler = [](int) {};
    sigaction(SIGUSR1, &action, nullptr);

    std::atomic<int64_t> slept = 0;
    std::thread sleeper([&] {
        int64_t const start = timer::getMicroseconds();
        thread::sleep(50);
        slept = timer::getMicroseconds() - start;
    });
    EXPECT_TRUE(waitUntil([&] {
        pthread_kill(sleeper.native_handle(), SIGUSR1);
        return slept != 0;
    }));
    sleeper.join();
    EXPECT_GE(slept, 50'000);
}

TEST(Clock, CountsMicrosecondsFromTheStartOfTheProcess) {
    constexpr int64_t hour = 3'600'000'000;
    int64_t const before = timer::getTicks();
    uint64_t const milliseconds = timer::getMilliseconds();
    int64_t const after = timer::getMicroseconds();
    // Ticks and microseconds compare directly because a tick is one microsecond. A value below an
    // hour rules out counting from a distant epoch.
    EXPECT_THAT(before, testing::AllOf(testing::Ge(0), testing::Le(after), testing::Lt(hour)));
    EXPECT_GE(milliseconds, timer::ticksToMilliseconds(before));
    EXPECT_LE(milliseconds, timer::ticksToMilliseconds(after));
    EXPECT_EQ(timer::millisecondsToTicks(0xFFFFFFFF), 4'294'967'295'000u);
}

} // namespace
