/*
 * Drives a small state machine by hand and checks the X value, the events and the log that come
 * out. A test links states, asks for changes with tryTransition or setState, and moves time on
 * with step, which returns the X of the pose. The clips are ramps that rise by 1 per unit of time
 * from starts 100 apart, so a result such as 52.5 tells which states are mixed and in what shares.
 */
#include "anim/Blend2Node.h"
#include "anim/GlobalParameterHolder.h"
#include "anim/ListConditionChecker.h"
#include "anim/ParameterTransitionConditionChecker.h"
#include "datainstance/Instancing.h"
#include "tests/anim/Fixtures.h"
#include "tests/support/log/LogCapture.h"

namespace anim::test {
namespace {

/// States "a", "b" and "c" move from X = 0, 100 and 200; "still" has no node.
struct Machine : testing::Test {
    Machine() {
        auto parameters = std::make_unique<GlobalParameterHolder>();
        parameters->uints.add("on", 7);
        parameters->uints.add("off", 0);
        network.parameters = parameters.release();
        network.addStateMachine(machine);
        for (size_t i = 0; i < std::size(clips); ++i) {
            machine.addState(std::string(1, static_cast<char>('a' + i)).c_str(),
                             playNode(*clips[i], PlayLooping));
        }
        machine.addState("still", nullptr);
    }

    // Both names must belong to states already added, since the results of findState are
    // dereferenced unchecked. The reset drops whatever was playing, so link before the first step.
    void link(char const* from, char const* to, builder::TransitionOptions const& options = {}) {
        machine.addTransition(*machine.findState(from), options.event.c_str(), *machine.findState(to),
                              options.mixTime, options.isAutomatic,
                              options.condition.empty() ? nullptr : options.condition.c_str());
        network.reset();
    }

    float step(float dt) { return player.step(network, dt); }

    // Members are destroyed in reverse order, so the network goes, with the node it owns, before
    // the clips its states were built from. Keep the clips first.
    std::unique_ptr<ClipLinear> clips[3] = {rampClip(8), rampClip(8, 100), rampClip(8, 200)};
    StateMachineNode& machine = *new StateMachineNode;
    Network network{std::unique_ptr<Node>(&machine)};
    Player player;
    support::LogCapture log;
};

TEST_F(Machine, MixesLinearlyFromAFrozenPoseAlsoWhenInterrupted) {
    link("a", "b", {.mixTime = 2});
    link("b", "c", {.mixTime = 4});
    step(4);
    EXPECT_FALSE(network.tryTransition("c"));
    EXPECT_FALSE(network.tryTransition(nullptr));
    EXPECT_TRUE(network.tryTransition("b"));
    // "a" stays frozen at 4 while "b" has played 1 of the 2 units of mix time, so each counts
    // half: 52.5.
    EXPECT_EQ(step(1), (4 + 101) / 2.0f);

    network.tryTransition("c");
    EXPECT_EQ(step(0), 52.5f);
    // Cloned in mid-transition, the copy must carry the frozen pose and the progress of the mix.
    // After 2 of 4 units "c" shows 202 at half weight; 3 more pass the end and leave 205 alone.
    Network* copy = datainstance::clone(&network);
    for (Network* const playing : {&network, copy}) {
        EXPECT_EQ(player.step(*playing, 2), (52.5f + 202) / 2);
        EXPECT_EQ(player.step(*playing, 3), 205);
        EXPECT_EQ(player.step(*playing, 1), 206);
        EXPECT_EQ(playing->stateMachines.first()->activeTransition, nullptr);
    }
    datainstance::destroy(copy);
}

TEST_F(Machine, AMixIntoTheSameStateDoesNotJump) {
    link("a", "a", {.mixTime = 2});
    step(6);
    network.tryTransition("a");
    EXPECT_EQ(step(0), 6);
    EXPECT_EQ(step(1), 3.5f);
    network.tryTransition("a");
    EXPECT_EQ(step(0), 3.5f);
    network.reset();
    network.tryTransition("a");
    EXPECT_EQ(step(0), 0);
}

TEST_F(Machine, AFullListOfFrozenPosesDropsTheOldestOfThoseThatShowLeast) {
    link("a", "b", {.mixTime = 2});
    link("b", "c", {.mixTime = 2});
    link("c", "a", {.mixTime = 2});
    // Each mix is cut off half way, so room for all three poses gives ((1 + 101) / 2 + 201) / 2 =
    // 126. There 1 and 101 show a quarter each and 201 a half. Room for two drops the 1, the older
    // of the weakest, and its share passes to the next pose: (101 + 201) / 2 = 151. Room for one
    // leaves 201.
    for (auto const& [capacity, expected] : {std::pair(0, unset), {1, 201}, {2, 151}, {3, 126}}) {
        machine.sourceOperations.records.reset(capacity);
        network.setState("a");
        for (char const* const target : {"b", "c", "a"}) {
            step(1);
            network.tryTransition(target);
        }
        // With nothing to mix from, the target shows at once.
        EXPECT_EQ(step(0), isUnset(expected) ? 0 : expected);
    }
}

TEST_F(Machine, AFullListKeepsWhatShowsMost) {
    link("a", "b", {.mixTime = 10});
    link("b", "c", {.mixTime = 10});
    link("c", "b", {.mixTime = 10});
    // After 1 of 10 units the entered state shows a tenth and the frozen pose of "a" nine tenths.
    // The single place therefore stays with "a", and X returns to 1 at every interruption.
    machine.sourceOperations.records.reset(1);
    step(1);
    for (char const* const target : {"b", "c", "b"}) {
        network.tryTransition(target);
        EXPECT_EQ(step(0), 1);
        step(1);
    }
}

/// Each state blends so many clips that the queue has no room for a full list of poses. The least visible one
/// that is dropped shows to a twentieth.
TEST_F(Machine, InterruptedTransitionsNeverFreezeNorJump) {
    for (State& state : machine.states) {
        for (int extraClips = state.node ? 23 : 0; extraClips > 0; --extraClips) {
            std::unique_ptr<Node> inner(state.node);
            state.node = new Blend2Node(std::move(inner), playNode(*clips[2]), 0.0001f);
        }
    }
    for (auto const& [from, to] : {std::pair("a", "b"), {"b", "c"}, {"c", "a"}}) {
        link(from, to, {.mixTime = 0.3f});
    }
    // Against a mix time of 0.3, the long pause interrupts mixes that are nearly done and the
    // short one mixes that have barely begun.
    for (float const pause : {0.25f, 0.05f}) {
        network.setState("a");
        step(0.5f);
        for (int round = 0; round < 20; ++round) {
            for (char const* const target : {"b", "c", "a"}) {
                float const before = step(0);
                ASSERT_TRUE(network.tryTransition(target));
                // X spans about 200, so losing a pose that shows to a twentieth may move it by 10.
                // The check after it fails if the machine stops moving.
                EXPECT_NEAR(step(0), before, 200 / 20) << pause << ", " << round;
                EXPECT_NE(step(pause), before);
            }
        }
    }
}

TEST_F(Machine, AMixAlsoEndsBackwards) {
    link("a", "b", {.mixTime = 2});
    network.rate = -1;
    network.tryTransition("b");
    // Running back from 0, "b" loops to 7 and shows 107, while the mix still advances to one half.
    EXPECT_NEAR(step(1), (0 + 107) / 2.0f, 0.01f);
    step(1);
    step(1);
    EXPECT_EQ(machine.activeTransition, nullptr);
}

TEST_F(Machine, AStateThatIsEnteredAgainStartsItsEventsAgain) {
    clips[0]->setEventList(eventList({{"hit", {{0, 5}}}}));
    // This event sits on the state, not on the clip. It is still running after 3 units, so its
    // range of 0 to 1 is not in clip time.
    machine.findState("a")->setEventList(eventList({{"busy", {{0, 1}}}}));
    link("a", "a", {.mixTime = 1});
    EventLog listener;
    network.addListener(&listener);
    step(1);
    step(1);
    EXPECT_THAT(listener.take(), ElementsAre("+busy", "=busy", "+hit", "=busy", "=hit"));
    // As after a return from the background, or while a script holds the animation still.
    step(0);
    step(1);
    // The first pair comes from the step of 0, which reports running events without ending or
    // restarting them.
    EXPECT_THAT(listener.take(), ElementsAre("=busy", "=hit", "=busy", "=hit"));

    network.setState("a");
    step(1);
    step(1);
    EXPECT_THAT(listener.take(), ElementsAre("-busy", "+busy", "-hit", "+hit", "=busy", "=hit"));
    network.tryTransition("a");
    step(1);
    EXPECT_THAT(listener.take(), ElementsAre("-hit", "+hit", "-busy"));
}

TEST_F(Machine, AStateWithoutANodeHoldsThePoseItWasEnteredWith) {
    link("a", "still", {.mixTime = 1});
    EXPECT_TRUE(
        log.contains("Attempt to create MixTransition to no-animation state still. Forcing mix time to 0"));
    step(3);
    network.tryTransition("still");
    EXPECT_EQ(step(1), 3);
    EXPECT_EQ(step(1), 3);
    // Unlike a transition, setState brings no earlier pose along, so there is nothing to hold.
    network.setState("still");
    EXPECT_EQ(step(1), unset);
}

TEST_F(Machine, EventsArriveInOrderAcrossLoopsAndTransitions) {
    clips[0]->setEventList(eventList({{"tick", {{1, 1}}}}));
    clips[1]->setEventList(eventList({{"back", {{5, 5}}}}));
    machine.findState("b")->setEventList(eventList({{"enter", {{0, 0}}}, {"leave", {{1, 1}}}}));
    link("a", "b", {.mixTime = 1});
    link("b", "a", {.event = "back", .isAutomatic = true});
    // Both automatic links wait for "back". The one added first wins: the "+tick" heard later
    // comes from "a".
    link("b", "c", {.event = "back", .isAutomatic = true});
    EventLog listener;
    network.addListener(&listener);
    auto const heardIn = [&](int frames) {
        while (frames-- > 0) {
            step(2);
        }
        return listener.take();
    };

    // Six frames of 2 take "a" to 12, and with a loop of 8 that passes "tick" twice, at 1 and at
    // 9.
    EXPECT_THAT(heardIn(6), ElementsAre("+tick", "-tick", "+tick", "-tick"));
    network.tryTransition("b");
    EXPECT_FALSE(network.tryTransition("a"));
    EXPECT_THAT(heardIn(1), ElementsAre());
    EXPECT_THAT(heardIn(3), ElementsAre("+enter", "+back", "+leave", "-enter", "+tick", "-leave", "-back"));
    network.tryTransition("b");
    EXPECT_THAT(heardIn(3), ElementsAre("-tick", "+back", "+leave"));
}

TEST_F(Machine, ConditionsGateOnlyTheFirstTransitionToATarget) {
    link("a", "b", {.condition = "off"});
    // Once a checker is set, this unconditional link does not help: the first link to "b" decides,
    // and its parameter "off" is 0.
    link("a", "b");
    link("a", "c", {.condition = "on"});
    link("a", "still", {.condition = "missing"});
    EXPECT_TRUE(machine.canTransitionTo("b"));

    machine.setConditionChecker(new ParameterTransitionConditionChecker);
    EXPECT_FALSE(network.tryTransition("b"));
    EXPECT_TRUE(machine.canTransitionTo("c"));
    EXPECT_TRUE(machine.canTransitionTo("still"));
    EXPECT_THAT(log.texts(),
                ElementsAre("Transition to state still is marked as conditional",
                            "with conditional variable missing, but network has no such unsigned int param"));

    // Without a holder "off" counts as missing, and a missing parameter lets the transition
    // through with only a log message.
    delete std::exchange(network.parameters, nullptr);
    EXPECT_TRUE(network.tryTransition("b"));
    EXPECT_EQ(log.count("no such unsigned int param"), 3u);
}

TEST_F(Machine, AListOfCheckersWantsAllOrAny) {
    using enum ListConditionChecker::Mode;
    link("a", "b", {.condition = "off"});
    Transition const& transition = *machine.currentState->transitions.first();
    auto const refusing = [] { return new ParameterTransitionConditionChecker; };
    // An empty list in All mode has nothing that refuses, so it allows. In Any mode an empty list
    // has nothing that allows, so it refuses.
    auto const allowing = [] { return new ListConditionChecker(All); };
    EXPECT_FALSE(ListConditionChecker(Any).check(machine, transition));
    EXPECT_TRUE(ListConditionChecker(Any, {refusing(), allowing()}).check(machine, transition));

    std::unique_ptr<TransitionConditionChecker> const veto(refusing());
    ListConditionChecker list(All, {veto.get(), allowing()});
    EXPECT_FALSE(list.check(machine, transition));
    // The unique_ptr keeps owning veto, so remove must take it off the list without deleting it.
    list.remove(veto.get());
    EXPECT_TRUE(list.check(machine, transition));
}

TEST_F(Machine, RefusesRepeatedStatesAndASecondNetwork) {
    EXPECT_EQ(machine.addState("a", nullptr), nullptr);
    EXPECT_FALSE(network.addStateMachine(machine));
    EXPECT_FALSE(Network(nullptr).addStateMachine(machine));
    EXPECT_THAT(log.texts(), ElementsAre("Trying to add state with same name as already added one: 'a'",
                                         "State machine node should belong to only one network"));
    EXPECT_EQ(machine.network, &network);
}

TEST_F(Machine, WithoutStatesItsPoseIsEmpty) {
    StateMachineNode empty;
    empty.reset();
    step(1);
    EXPECT_EQ(player.step(empty, 1), unset);
    EXPECT_STREQ(empty.currentStateName(), "NULL");
}

} // namespace
} // namespace anim::test
