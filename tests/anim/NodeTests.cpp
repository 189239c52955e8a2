/*
 * Steps animation nodes through time with a Player and checks the values, events and queued
 * operations that come out. The clips come from rampClip, whose sampled value is the clip time
 * plus an offset, so most expected values can be read as times. A node keeps its position between
 * steps, while the Player's event list holds the events of the last step, which is why counts are
 * summed frame by frame.
 */
#include "anim/Blend2MatchEventsNode.h"
#include "anim/Blend2Node.h"
#include "anim/FilterNode.h"
#include "anim/GlobalParameterHolder.h"
#include "anim/NodeVisitor.h"
#include "anim/NullNode.h"
#include "anim/RandomContainerNode.h"
#include "anim/SingleFrameNode.h"
#include "anim/StateMachineNode.h"
#include "math/RandGen.h"
#include "tests/anim/Fixtures.h"

namespace anim::test {
namespace {

using std::make_unique;

constexpr float endless = std::numeric_limits<float>::infinity();

// The times follow steps of 0.75. Forward from 2, the fourth case aside, play stops at 4 or, when
// looping, wraps 4.25 round to 2.25. Backward play starts at 4, and a looping rate of -1 leaves
// from 2 and wraps 1.25 to 3.25. An empty range or an infinite rate has to stay at the start.
TEST(AnimationNodes, PlayTheirRangeInEitherDirection) {
    struct {
        unsigned flags;
        float rate;
        TimeSeg range;
        std::vector<float> clipTimes;
    } const cases[] = {
        {0, 1, {2, 4}, {2.75f, 3.5f, 4, 4}},    {PlayLooping, 1, {2, 4}, {2.75f, 3.5f, 2.25f}},
        {PlayBackward, 2, {2, 4}, {2.5f, 2}},   {PlayBackward | PlayLooping, 1, {2, 4}, {3.25f, 2.5f, 3.75f}},
        {PlayLooping, -1, {2, 4}, {3.25f}},     {PlayLooping, 1, {3, 3}, {3, 3}},
        {PlayLooping, endless, {2, 4}, {2, 2}},
    };
    auto const clip = rampClip(8);
    for (auto const& [flags, rate, range, clipTimes] : cases) {
        AnimationNode node(clip.get(), nullptr, flags, rate, range.start, range.end);
        for (float const expected : clipTimes) {
            // The Player is new at each step, so the position has to be kept by the node.
            EXPECT_EQ(Player().step(node, 0.75f), expected) << "flags " << flags << ", rate " << rate;
        }
    }
    AnimationNode withoutClip(nullptr, nullptr);
    EXPECT_EQ(Player().step(withoutClip, 1), unset);
}

// 851 frames of 1/30 make about 50 turns of a clip of 17 frames. The mark lies exactly where the
// clip wraps, so it could be skipped, or counted both before and after the wrap.
TEST(AnimationNodes, MeetTheEndOfALoopOnceInEachTurn) {
    for (unsigned const flags : {unsigned{PlayLooping}, PlayLooping | PlayBackward}) {
        // Frames of this length add up to a little more than the clip.
        auto const clip = rampClip(17.0f / 30, 0, {{"end", {{17.0f / 30, 17.0f / 30}}}});
        auto const node = playNode(*clip, flags);
        Player player;
        uint32_t count = 0;
        for (int frame = 0; frame < 17 * 50 + 1; ++frame) {
            player.step(*node, 1.0f / 30);
            count += player.events.count();
        }
        EXPECT_NEAR(count, 50, 1) << "flags " << flags;
    }
}

// The time given to advance is spent by the next step: 0.25 + 0.25 seconds at rate 2 give 1. A
// step of 0 then finds nothing pending, and an infinite step leaves the clip where it is.
TEST(Networks, SpendTheirPendingTimeInOneStep) {
    auto const clip = rampClip(8);
    Network network(playNode(*clip));
    network.rate = 2;
    network.advance(0.25f);
    EXPECT_EQ(Player().step(network, 0.25f), 1);
    EXPECT_EQ(Player().step(network, 0), 1);
    EXPECT_EQ(Player().step(network, endless), 1);
    network.reset();
    EXPECT_EQ(Player().step(network, 1), 2);
}

// A name already in use or a parameter beyond maxParameters is refused, and the first value stays.
// Names are kept apart by type.
TEST(Parameters, AreReadAfreshAndLimited) {
    GlobalParameterHolder set;
    for (uint32_t i = 0; i < set.maxParameters; ++i) {
        EXPECT_TRUE(set.floats.add(std::to_string(i).c_str(), 0.5f));
    }
    EXPECT_FALSE(set.floats.add("one more", 0));
    EXPECT_TRUE(set.strings.add("name", "text"));
    EXPECT_FALSE(set.strings.add("name", "other"));
    set.shrinkToFit();
    EXPECT_EQ(set.strings.params.size(), 1u);
    EXPECT_EQ(set.strings.valueAt(set.strings.indexOf("name")).view(), "text");
    EXPECT_EQ(set.uints.indexOf("name"), set.uints.notFound);

    auto const clip = rampClip(8);
    // The node reads the parameter at each step instead of keeping its value: 0.5 of 8 seconds
    // gives 4, and 0.25 gives 2.
    SingleFrameNode node(clip.get(), nullptr, {set.floats, set.floats.indexOf("7")});
    EXPECT_EQ(Player().step(node, 1), 4);
    set.floats.params[7].value = 0.25f;
    EXPECT_EQ(Player().step(node, 1), 2);
}

// Both clips are sampled at time 1, where they read 1 and 11. SUBTRACT at 0.5 gives 1 - 5.5 =
// -4.5, and BLEND at -0.5 gives 1 - 0.5 * 10 = -4, so the weight is not clamped.
TEST(Blends, SampleOnlyWhatShowsButAdvanceBothInputs) {
    struct {
        float weight;
        BlendMode mode;
        // Bytes queued: a sample takes 28, and two samples with their blend 28 + 28 + 12 = 68.
        // BLEND near 1 drops the first input, but ADD at 1 needs both.
        uint32_t queued;
        float x;
    } const cases[] = {
        {0.00005f, BlendMode::ADD, 28, 1}, {0.99995f, BlendMode::BLEND, 28, 11},
        {1, BlendMode::ADD, 68, 12},       {0.5f, BlendMode::SUBTRACT, 68, -4.5f},
        {-0.5f, BlendMode::BLEND, 68, -4},
    };
    auto const first = rampClip(2, 0, {{"first", {{0, 2}}}});
    auto const second = rampClip(2, 10, {{"second", {{0, 2}}}});
    for (auto const& [weight, mode, queued, x] : cases) {
        Blend2Node node(playNode(*first), playNode(*second), weight, mode);
        Player player;
        // Without a queue nothing is sampled, yet both inputs move on by 0.5.
        node.evaluate(nullptr, player.events, 0.5f);
        EXPECT_EQ(player.step(node, 0.5f), x);
        EXPECT_THAT(namesOf(player.events), ElementsAre("first", "second"));
        OperationQueue queue(256);
        node.evaluate(&queue, player.events, 0);
        EXPECT_EQ(queue.used(), queued);
    }
}

TEST(MatchedBlends, KeepTheMarksOfBothInputsInStep) {
    using Marks = std::vector<TimeSeg>;
    // The cycle is the mean of 1.3 and 0.7 seconds. 2000 frames of 0.0317 seconds are 63.4 cycles,
    // so about that many frames should fire for each mark in the clip.
    for (unsigned const direction : {0u, unsigned{PlayBackward}}) {
        for (size_t const markCount : {1, 2}) {
            Marks walkMarks{{0.1f, 0.1f}, {0.7f, 0.7f}};
            Marks runMarks{{0.2f, 0.2f}, {0.4f, 0.4f}};
            walkMarks.resize(markCount);
            runMarks.resize(markCount);
            auto const walk = rampClip(1.3f, 0, {{"foot", walkMarks}});
            auto const run = rampClip(0.7f, 0, {{"foot", runMarks}});
            Blend2MatchEventsNode node(playNode(*walk, direction | PlayLooping),
                                       playNode(*run, direction | PlayLooping), 0.5f, "foot");

            // At this weight a cycle takes one second, which ends between frames.
            Player player;
            int framesWithMarks = 0;
            for (int frame = 0; frame < 2000; ++frame) {
                player.step(node, 0.0317f);
                auto const count = static_cast<uint32_t>(
                    std::ranges::count(player.events.entries(), walk->eventList->events, &FiredEvent::event));
                // Walk's events are told from run's by their address. The check fails when one
                // input fires in a frame without the other.
                ASSERT_EQ(count > 0, count < player.events.count()) << "frame " << frame;
                framesWithMarks += count > 0;
            }
            EXPECT_NEAR(framesWithMarks, 63.4 * markCount, 1.5);
        }
    }
}

// At weight 1 the cycle has the length of the second clip, at weight 0 that of the first. Both
// inputs must stay at the same share of their clips, even if rounding stops one just before a
// mark.
TEST(MatchedBlends, GoOnWhenRoundingParksOneInputShortOfItsMark) {
    auto const clipOf = [](int frameCount) {
        float const duration = static_cast<float>(frameCount) / 30;
        return rampClip(duration, 0, {{"foot", {{0, 0}, {duration / 2, duration / 2}}}});
    };
    for (auto const& [frameCount1, frameCount2, weight] : {std::tuple(32, 14, 1.0f), {4, 6, 0.0f}}) {
        auto const first = clipOf(frameCount1);
        auto const second = clipOf(frameCount2);
        Blend2MatchEventsNode node(playNode(*first, PlayLooping), playNode(*second, PlayLooping), weight,
                                   "foot");
        for (int frame = 1; frame <= 600; ++frame) {
            Player().step(node, 1.0f / 60);
            float const turns1 = node.animation1.node->time / first->duration;
            float const turns2 = node.animation2.node->time / second->duration;
            // The remainder is taken to the nearest whole turn, so 0.9999 and 0.0001 differ by
            // 0.0002 and not by almost a turn.
            ASSERT_NEAR(std::remainder(turns1 - turns2, 1), 0, 1e-4) << "frame " << frame;
        }
        EXPECT_FALSE(node.finished);
    }
}

TEST(MatchedBlends, ReportAMarkOnceHoweverTheStepsRound) {
    constexpr int frameCount = 1200;
    constexpr float dt = 0.041f;
    auto const first = rampClip(14.0f / 30, 0, {{"foot", {{1.0f / 3, 1.0f / 3}}}});
    auto const second = rampClip(23.0f / 30, 0, {{"foot", {{1.0f / 30, 1.0f / 30}}}});
    Blend2MatchEventsNode node(playNode(*first, PlayLooping), playNode(*second, PlayLooping), 0.5f, "foot");
    Player player;
    uint32_t count = 0;
    for (int frame = 0; frame < frameCount; ++frame) {
        player.step(node, dt);
        count += player.events.count();
    }
    // 49.2 seconds at a cycle of about 0.617 are nearly 80 cycles with two events each, about 160.
    // Marks reported again after a rounded step would exceed the tolerance.
    EXPECT_NEAR(count, 2 * frameCount * dt / math::lerp(first->duration, second->duration, 0.5f), 2);
}

TEST(MatchedBlends, MeetAMarkAtTheEndOfALoopInEveryTurn) {
    for (unsigned const flags : {unsigned{PlayLooping}, PlayLooping | PlayBackward}) {
        auto const walk = rampClip(3, 0, {{"foot", {{3, 3}}}});
        auto const run = rampClip(1, 0, {{"foot", {{1, 1}}}});
        Blend2MatchEventsNode node(playNode(*walk, flags), playNode(*run, flags), 0.5f, "foot");
        // A cycle takes 2 seconds, the mean of 3 and 1, so this single step covers two and a half.
        // Halfway is 1.5 and 0.5 in either direction.
        Player().step(node, 5);
        EXPECT_FALSE(node.finished) << flags;
        EXPECT_EQ(node.animation1.node->time, 1.5f);
        EXPECT_EQ(node.animation2.node->time, 0.5f);
    }
}

// A node that gives up matching sets finished and lets its inputs run on their own; reset lets it
// try again. The cases include a mark at 9 in a clip of 4 seconds, a step too large to follow, and
// a clip that plays once and passes its last mark at 1.
TEST(MatchedBlends, PlayFreelyWhenTheyCannotMatch) {
    builder::EventDescriptions const marked{{"foot", {{0, 0}, {1, 1}}}};
    struct {
        builder::EventDescriptions events;
        unsigned flags;
        float rate;
        float dt;
    } const cases[] = {
        {{}, PlayLooping, 1, 0.5f},      {{{"foot", {{9, 9}}}}, PlayLooping, 1, 0.5f},
        {marked, PlayLooping, 0, 0.5f},  {marked, PlayLooping, -1, 0.5f},
        {marked, PlayLooping, 1, 1e30f}, {marked, 0, 1, 1.5f},
    };
    auto const other = rampClip(4, 0, marked);
    for (auto const& [events, flags, rate, dt] : cases) {
        auto const clip = rampClip(4, 0, events);
        Blend2MatchEventsNode node(playNode(*other, PlayLooping), playNode(*clip, flags, rate), 0.5f, "foot");
        EXPECT_TRUE(std::isfinite(Player().step(node, dt)));
        EXPECT_TRUE(node.finished);
        EXPECT_EQ(node.animation1.node->time, std::fmod(dt, 4.0f));
        node.reset();
        EXPECT_FALSE(node.finished);
    }
}

std::unique_ptr<RandomContainerNode> randomSignals(std::vector<float> const& weights) {
    std::vector<RandomContainerNode::Choice> choices;
    for (float const weight : weights) {
        // The id is the child's index, and a NullNode fires its id as an event, so the events tell
        // which child was drawn.
        choices.push_back({make_unique<NullNode>(std::to_string(choices.size()).c_str()), weight});
    }
    return make_unique<RandomContainerNode>(choices);
}

TEST(RandomContainers, DrawOneChildForEachReset) {
    auto const node = randomSignals({1, 0, 1, 2});
    Player player;
    player.step(*node, 1);
    EXPECT_EQ(player.events.count(), 0u);

    // This copy of the global generator foresees the draws, as long as a reset takes exactly one
    // float. The weights 1, 0, 1, 2 add up to the limits 0.25, 0.25, 0.5 and 1, which leaves child
    // 1 out.
    math::RandGen twin = math::RandGen::getGlobal();
    for (int draw = 0; draw < 50; ++draw) {
        float const lot = twin.getFloat();
        node->reset();
        EXPECT_EQ(player.step(*node, 1), unset);
        EXPECT_THAT(namesOf(player.events), ElementsAre(lot <= 0.25f ? "0" : lot <= 0.5f ? "2" : "3"));
    }

    auto const hopeless = randomSignals({0, 0});
    hopeless->reset();
    EXPECT_EQ(hopeless->current, nullptr);
}

TEST(Visitors, MeetEveryKindOfNodeInTheOrderAskedFor) {
    struct Recorder : NodeVisitor {
        void visitAnimationNode(AnimationNode&) override { trail += 'A'; }
        void visitBlend2MatchEventsNode(Blend2MatchEventsNode&) override { trail += 'M'; }
        void visitBlend2Node(Blend2Node&) override { trail += 'B'; }
        void visitFilterNode(FilterNode&) override { trail += 'F'; }
        void visitNullNode(NullNode& node) override { trail += node.id.c_str(); }
        void visitRandomContainerNode(RandomContainerNode&) override { trail += 'R'; }
        void visitSingleFrameNode(SingleFrameNode&) override { trail += 'S'; }
        void visitStateMachineNode(StateMachineNode&) override { trail += 'T'; }

        std::string trail;
    };
    auto const play = [] { return make_unique<AnimationNode>(nullptr, nullptr); };
    auto machine = make_unique<StateMachineNode>();
    machine->addState("still", make_unique<SingleFrameNode>(nullptr, nullptr, 0.5f));
    Blend2Node const root(
        make_unique<FilterNode>(randomSignals({1, 1}), nullptr),
        make_unique<Blend2Node>(std::move(machine),
                                make_unique<Blend2MatchEventsNode>(play(), play(), 0.5f, "foot"), 0.5f),
        0.5f);
    // Order 0 meets the direct children, 1 a parent before its children, 2 the children first, and
    // the unknown 3 nothing. The root itself is not visited.
    for (auto const& [order, expected] :
         {std::pair(0u, "FB"), {1, "FR01BTSMAA"}, {2, "01RFSTAAMB"}, {3, ""}}) {
        Recorder recorder;
        root.visitChildren(recorder, VisitOrder{order});
        EXPECT_EQ(recorder.trail, expected);
    }
}

} // namespace
} // namespace anim::test
