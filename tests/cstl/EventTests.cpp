#include "cstl/Event.h"
#include "tests/support/memory/AllocationCounter.h"

#include <gtest/gtest.h>

#include <thread>

namespace {

using LockedEvent = cstl::Event0<cstl::PolicyMultithreadCriticalSection>;

/// Writes its name into a shared trace, then does its one-off action.
struct Listener {
    void onEvent() {
        *trace += name;
        if (action) {
            std::exchange(action, nullptr)();
        }
    }

    void onOther() const { *trace += '!'; }

    std::string* trace;
    char name;
    std::function<void()> action = nullptr;
};

struct Event : testing::Test {
    Event() {
        for (Listener* listener : {&a, &b, &c}) {
            connect(*listener);
        }
    }

    void connect(Listener& listener) { event.connect(&listener, &Listener::onEvent); }
    void disconnect(Listener& listener) { event.disconnect(&listener, &Listener::onEvent); }

    std::string emit() {
        event.emit();
        return std::exchange(trace, "");
    }

    LockedEvent event;
    std::string trace;
    Listener a{&trace, 'a'};
    Listener b{&trace, 'b'};
    Listener c{&trace, 'c'};
    Listener d{&trace, 'd'};
};

TEST_F(Event, TellsConnectionsApartByObjectAndMethod) {
    connect(a);
    event.connect(&b, &Listener::onOther);
    disconnect(d);
    EXPECT_EQ(emit(), "abca!");
    disconnect(a);
    disconnect(b);
    EXPECT_EQ(emit(), "ca!");
    event.disconnect(&b, &Listener::onOther);
    EXPECT_EQ(emit(), "ca");
}

TEST_F(Event, SurvivesHandlersThatDisconnect) {
    connect(d);
    a.action = [&] { disconnect(b); };
    EXPECT_EQ(emit(), "acd");
    a.action = [&] {
        disconnect(a);
        disconnect(c);
    };
    EXPECT_EQ(emit(), "ad");
    d.action = [&] { disconnect(d); };
    EXPECT_EQ(emit(), "d");
    EXPECT_EQ(emit(), "");
}

TEST_F(Event, RunsHandlersConnectedDuringTheEmission) {
    c.action = [&] { connect(d); };
    EXPECT_EQ(emit(), "abcd");
}

TEST_F(Event, ContinuesAfterANestedEmissionThatChangedTheList) {
    b.action = [&] {
        a.action = [&] { disconnect(b); };
        event.emit();
    };
    EXPECT_EQ(emit(), "abacc");
}

TEST_F(Event, EmitsWithoutAllocating) {
    support::AllocationCounter const allocations;
    event.emit();
    EXPECT_EQ(allocations.count(), 0u) << allocations.report();
}

TEST(EventLifetime, AHandlerMayDestroyAnUnlockedEvent) {
    std::string trace;
    auto event = std::make_unique<cstl::Event0<>>();
    Listener first{&trace, 'a', [&] { event.reset(); }};
    Listener second{&trace, 'b'};
    event->connect(&first, &Listener::onEvent);
    event->connect(&second, &Listener::onEvent);
    event->emit();
    EXPECT_EQ(trace, "a");
}

void appendAndSpoil(std::string text, std::string& out, int count) {
    out += text + std::to_string(count);
    text = "spoilt";
}

TEST(EventArguments, ValuesAreCopiedForEachHandlerAndReferencesAreShared) {
    cstl::Event3<std::string, std::string&, int> event;
    event.connect(appendAndSpoil);
    event.connect(appendAndSpoil);
    std::string out;
    event.emit("x", out, 1);
    event.disconnect(appendAndSpoil);
    event.emit("y", out, 2);
    EXPECT_EQ(out, "x1x1y2");
}

TEST(EventThreads, EmissionsAndConnectionsExcludeEachOther) {
    struct Counter {
        void count() { ++calls; }
        int calls = 0;
    };
    constexpr int rounds = 500;
    LockedEvent event;
    Counter steady;
    event.connect(&steady, &Counter::count);
    auto const work = [&] {
        for (int round = 0; round < rounds; ++round) {
            Counter passing;
            event.connect(&passing, &Counter::count);
            event.emit();
            event.disconnect(&passing, &Counter::count);
        }
    };
    std::thread other(work);
    work();
    other.join();
    EXPECT_EQ(steady.calls, 2 * rounds);
    EXPECT_EQ(event.connectionCount(), 1u);
}

} // namespace
