/*
 * Measures emitting an event and writing to the log with an allocation counter that starts only
 * after the set-up, so connecting and registering are left out. Counter plays the receiver and
 * proves that the calls arrived.
 */
#include "cstl/Event.h"
#include "ovs/LogTracer.h"
#include "tests/support/memory/AllocationCounter.h"

#include <gtest/gtest.h>

// The core's services that a frame uses all the time must not allocate.
namespace {

struct Counter : ovs::LogTracer {
    void add(int amount) { total += amount; }
    void trace(ovs::LogMsgBody&) override { ++total; }

    int total = 0;
};

TEST(HotPaths, AnEmitAllocatesNothing) {
    Counter counter;
    cstl::Event1<int, cstl::PolicyMultithreadCriticalSection> event;
    event.connect(&counter, &Counter::add);
    event.connect(&counter, &Counter::add);

    support::AllocationCounter allocations;
    event.emit(3);
    EXPECT_EQ(allocations.count(), 0u) << allocations.report();
    // The same method was connected twice and runs twice: 3 + 3 = 6.
    EXPECT_EQ(counter.total, 6);
}

TEST(HotPaths, ALogCallAllocatesNothing) {
    Counter counter;
    ovs::Log::addTracer(&counter);

    support::AllocationCounter allocations;
    OVS_LOG_FATAL("test") << "two lines with numbers\n" << 1 << ' ' << 2.5 << ' ' << &counter;
    ovs::logF(ovs::MSG_FATAL, "%s %d", "formatted", 3);
    EXPECT_EQ(allocations.count(), 0u) << allocations.report();
    // The streamed text reaches the tracer as two lines, the formatted one as a third.
    EXPECT_EQ(counter.total, 3);
    ovs::Log::removeTracer(&counter);
}

} // namespace
