/*
 * Checks which events pools and threads send to the trace recorder, and in what order. Each test
 * first lists its expectations in one sequence and only then acts. The recorder is a strict mock,
 * so an event that was not listed fails the test just as a missing one does.
 */
#include "tests/mem/PoolFixtures.h"
#include "tests/support/MockRecorder.h"
#include "thread/ThreadObject.h"
#include "trace/Tracer.h"

#include <gmock/gmock.h>

namespace {

using namespace testing;

TEST(Trace, PoolsReportTheirLivesAndTheOutermostMonitorEachRequest) {
    // Pool ids are handed out one after another, so a throwaway pool predicts the next three. It
    // is gone before the recorder exists, and its own events are not seen. Creating another pool
    // in between would shift the numbers.
    uint32_t const buffer = support::bufferPool(100)->getId() + 1;
    uint32_t const inner = buffer + 1;
    uint32_t const outer = buffer + 2;
    char const site = 0;
    support::ScopedArguments const arguments("-mm");
    StrictMock<support::MockRecorder> recorder;
    InSequence const sequence;
    EXPECT_CALL(recorder,
                onPoolCreated(buffer, 0, _, 1000, StrEq("mem::pools::BufferPool"), StrEq("a-buffer")));
    EXPECT_CALL(recorder, onWrappingPoolCreated(inner, 0, buffer, StrEq("mem::pools::MonitorPool"), _));
    // The inner monitor serves one allocation before the outer one is announced, and gets the
    // matching free only after the outer one is destroyed.
    EXPECT_CALL(recorder, onAlloc(_, inner, _, _));
    EXPECT_CALL(recorder, onWrappingPoolCreated(outer, 0, inner, _, StrEq("b-monitor")));
    EXPECT_CALL(recorder, onAlloc(&site, outer, NotNull(), 10));
    EXPECT_CALL(recorder, onRealloc(&site, outer, NotNull(), 20, NotNull()));
    EXPECT_CALL(recorder, onFree(&site, outer, NotNull()));
    EXPECT_CALL(recorder, onPoolDestroyed(outer));
    EXPECT_CALL(recorder, onFree(_, inner, _));
    EXPECT_CALL(recorder, onPoolDestroyed(inner));
    EXPECT_CALL(recorder, onPoolDestroyed(buffer));

    mem::PoolPtr pool = support::bufferPool(1000, "a");
    mem::privatizePool(pool, "b", pool);
    void* const block = pool->allocate(10, 4, &site);
    // The 5000 bytes exceed the 1000 byte buffer. No expectation matches this request, so a failed
    // allocation must leave no event.
    EXPECT_EQ(pool->allocate(5000, 4, &site), nullptr);
    pool->deallocate(pool->reallocate(block, 20, 4, &site), &site);
}

TEST(Trace, AThreadIsNamedBeforeItsScopesAndThoseObeyTheFilter) {
    struct Worker : thread::ThreadObject {
        using ThreadObject::ThreadObject;
        void run() override {
            tq::trace::Scope const traced;
            tq::trace::Scope const tooFine(2);
            tq::trace::NamedScope const named("load");
        }
    };
    StrictMock<support::MockRecorder> recorder;
    InSequence const sequence;
    // The id is read here in the test's thread, so Ne() demands that the worker reports a
    // different one.
    EXPECT_CALL(recorder, writeThreadName(StrEq("worker"), Ne(thread::getCurrentThreadId()), 0));
    EXPECT_CALL(recorder, enter(NotNull())).Times(2);
    EXPECT_CALL(recorder, enterNamed(StrEq("load"), _, _));
    // Two plain entries and one named entry need three leaves, all before the thread's end is
    // written.
    EXPECT_CALL(recorder, leave()).Times(3);
    EXPECT_CALL(recorder, writeThreadEnd());

    Worker worker(thread::Priority::current(), thread::StackSize(16384), "worker");
    worker.start();
    // The events come from the worker's thread, so the test has to wait for it before the recorder
    // is checked and destroyed.
    worker.wait();
}

} // namespace
