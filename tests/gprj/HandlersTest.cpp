/*
 * Checks in which order registered handlers are called, and what a pass does when they come, go or
 * refuse. The test handlers append marks to the shared string `calls`, so one comparison shows
 * both order and number of calls. The fixture empties that string and holds the collections, which
 * outlive the handlers because those are locals of the tests.
 */
#include "gmp/Handlers.h"

#include "gmp/Collection.h"
#include "gprj/SceneHandlers.h"
#include "ovs/TokenList.h"
#include "tests/support/log/LogCapture.h"

#include <gtest/gtest.h>

#include <functional>

using namespace gmp;

namespace {

std::string calls;

struct Timer : HDL_TIMER {
    Timer(int priority, char const* name) : HDL_TIMER(priority), name(name) {}

    void OnTimer(float) override {
        calls += name;
        // The action is moved to a local before it runs because it may destroy this timer, and
        // `once` with it. No member is touched afterwards.
        if (auto const action = std::exchange(once, nullptr)) {
            action();
        }
    }

    char const* name;
    std::function<void()> once;
};

struct EveryFrameHook : HDL_BEGIN_FRAME, HDL_END_FRAME, HDL_WAITABLE_TIMER, HDL_NEW_FRAME {
    void OnNewFrame() override { calls += "("; }
    void OnWaitOver() override { calls += "!"; }
    void OnBeginFrame() override { calls += ")"; }
    void OnEndFrame() override { calls += "end"; }
};

struct Command : HDL_CMD_MANAGER {
    Command(int priority, CommandResult answer) : HDL_CMD_MANAGER(priority), answer(answer) {}

    CommandResult processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) override {
        calls += std::string(commandWord) + ":" + tokens.getToken(1) + " ";
        return answer;
    }

    CommandResult answer;
};

struct MapHook : gprj::HDL_MAP_INIT {
    MapHook(int priority, bool accepts) : HDL_MAP_INIT(priority), accepts(accepts) {}

    bool OnMapLoading() override { return accepts; }
    bool OnMapStarting() override { return accepts; }
    void OnMapStopping() override { calls += "stop" + std::to_string(getPriority()); }
    void OnMapUnloaded() override { calls += "unload" + std::to_string(getPriority()); }

    bool accepts;
};

class Handlers : public testing::Test {
protected:
    Handlers() { calls.clear(); }

    HandlerCollections collections;
};

} // namespace

TEST_F(Handlers, AFrameCallsThemByKindAndPriority) {
    EveryFrameHook hooks;
    Timer late(999, "c"), first(1, "a"), second(1, "b");
    // Each frame takes 0.1 off the wait: 0.05 is left after the first and the second ends it, so
    // "!" appears once, behind the timers. Equal priorities keep their order of creation.
    hooks.Wait(0.15f);
    for (int frame = 0; frame < 3; ++frame) {
        callFrameHandlers(0.1f);
    }
    EXPECT_EQ(calls, "(abc)(abc!)(abc)");
}

TEST_F(Handlers, MayComeAndGoDuringAPass) {
    auto first = std::make_unique<Timer>(1, "a");
    auto second = std::make_unique<Timer>(2, "b");
    Timer third(3, "c");
    std::unique_ptr<Timer> added;
    // The first timer destroys itself and its successor in mid-pass. The pass must still reach "c"
    // without calling "b", and "d" waits for the next one: "ac", then "cd".
    first->once = [&] {
        first.reset();
        second.reset();
        added = std::make_unique<Timer>(4, "d");
    };
    callFrameHandlers(0);
    callFrameHandlers(0);
    EXPECT_EQ(calls, "accd");
}

TEST_F(Handlers, ACommandGoesToTheFirstThatTakesIt) {
    EXPECT_EQ(dispatchCommand("say hello"), CMD_NOT_MINE);
    // CMD_NOT_MINE passes a command on, but CMD_FAILED counts as taken, so priority 3 is not
    // asked.
    Command never(3, CMD_DONE), passes(1, CMD_NOT_MINE), takes(2, CMD_FAILED);
    EXPECT_EQ(dispatchCommand("say \"two words\""), CMD_FAILED);
    EXPECT_EQ(dispatchCommand("  "), CMD_DONE);
    EXPECT_EQ(calls, "say:two words say:two words ");
}

TEST_F(Handlers, MapHooksCloseOnlyWhatTheyOpened) {
    gprj::SceneHandlerCollections sceneCollections;
    // A refusal does not end the pass, so priority 3 still opens. Stopping goes up the priorities
    // and unloading goes down; the second round finds nothing open.
    MapHook first(1, true), refuses(2, false), last(3, true);
    gprj::HDL_MAP_INIT::callOnMapLoading();
    gprj::HDL_MAP_INIT::callOnMapStarting();
    for (int time = 0; time < 2; ++time) {
        gprj::HDL_MAP_INIT::callOnMapStopping();
        gprj::HDL_MAP_INIT::callOnMapUnloaded();
    }
    EXPECT_EQ(calls, "stop1stop3unload3unload1");
}

TEST(Collection, ReusesPlacesAndRefusesWhatDoesNotFit) {
    support::LogCapture log;
    // The 3 takes the place freed by the 1, so it is visited before the 2. A duplicate is refused
    // without a message, a full collection with one.
    COLLECTION<int> numbers(2, "Numbers");
    auto const one = std::make_unique<int>(1);
    ASSERT_TRUE(numbers.add(one.get()));
    EXPECT_FALSE(numbers.add(one.get()));
    ASSERT_TRUE(numbers.add(new int(2)));
    ASSERT_TRUE(numbers.remove(one.get()));
    ASSERT_TRUE(numbers.add(new int(3)));
    EXPECT_FALSE(numbers.add(one.get()));

    std::vector<int> visited;
    numbers.forEach([&](int number) { visited.push_back(number); });
    EXPECT_EQ(visited, (std::vector{3, 2}));
    EXPECT_EQ(log.texts(),
              std::vector<std::string>{"Not enough place to register object in collection Numbers"});
}
