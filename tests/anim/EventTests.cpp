/*
 * Checks which events a step of time fires and which phases listeners then hear. The first test
 * hands steps to collectEvents and compares the offsets left in FiredEvents. The others dispatch
 * to one network several times, because a phase depends on the dispatch before it: a new name
 * starts, a repeated one continues, and a missing one ends.
 */
#include "anim/EventDispatcher.h"
#include "tests/anim/Fixtures.h"

namespace anim::test {
namespace {

TEST(EventCollection, FindsTheSegmentsThatAStepTouches) {
    constexpr bool once = false;
    constexpr bool looping = true;
    float const endless = std::numeric_limits<float>::infinity();
    struct {
        // The steps count from the start of range, while segment does not: with range 2 to 4, the
        // point 3 lies at 1, which is 0.5 into a step from 0.5 to 1.5. A forward step includes its
        // start but not its end, so 0.25 to 0.5 misses a point at 0.5. The end of the range is the
        // exception: 0.75 to 1 hits a point at 1.
        TimeSeg range;
        TimeSeg segment;
        float from;
        float to;
        bool isLooping;
        // Measured from the lower end of the step, even when time runs backwards: from 0.5 to 0.3,
        // a segment that begins at 0.35 gives 0.35 - 0.3 = 0.05.
        std::vector<float> offsets;
    } const cases[] = {
        {{0, 1}, {0.5f, 0.5f}, 0.25f, 0.5f, once, {}},
        {{0, 1}, {0.5f, 0.5f}, 0.5f, 0.75f, once, {0}},
        {{0, 1}, {0.25f, 1}, 0.5f, 0.75f, once, {0}},
        {{0, 1}, {0.25f, 1}, 0.5f, 0.5f, once, {0}},
        {{0, 1}, {0.25f, 1}, 2.5f, 2.5f, looping, {0}},
        {{0, 1}, {0.5f, 1}, 0.5f, 0.5f, once, {}},
        {{0, 1}, {0.35f, 0.4f}, 0.5f, 0.3f, once, {0.05f}},
        {{0, 1}, {1, 1}, 0.75f, 1, once, {0.25f}},
        {{0, 1}, {1, 1}, 1, 1.25f, once, {0}},
        {{2, 4}, {3, 3}, 0.5f, 1.5f, once, {0.5f}},
        {{2, 4}, {1, 1.5f}, 0, 2, once, {}},
        {{0, 1}, {0, 0.2f}, 0.9f, 1.1f, looping, {0.1f}},
        {{0, 1}, {0.5f, 0.5f}, 0.75f, 3.25f, looping, {0.75f, 1.75f}},
        {{0, 1}, {0.5f, 0.5f}, 0.25f, -2.25f, looping, {0.75f, 1.75f}},
        {{0, 1}, {0.5f, 0.5f}, 0, 1e30f, looping, {0.5f, 1.5f, 2.5f, 3.5f}},
        {{0, 1}, {0.5f, 0.5f}, 0, endless, looping, {}},
        {{1, 0}, {0, 1}, 0, 1, looping, {}},
        {{0, 0}, {0, 1}, 0, 1, looping, {}},
    };
    for (auto const& [range, segment, from, to, isLooping, offsets] : cases) {
        // Room for four entries, which is what cuts the step to 1e30 off after 3.5.
        FiredEvents events(4);
        EventOwner(std::make_unique<EventList>("e", segment))
            .collectEvents(events, range, from, to, isLooping);
        std::vector<float> found;
        for (FiredEvent const& entry : events.entries()) {
            found.push_back(entry.offset);
        }
        // Pointwise compares the lengths too, so a missing or surplus hit fails.
        EXPECT_THAT(found, testing::Pointwise(testing::FloatNear(1e-6f), offsets)) << from << " to " << to;
    }
}

struct Dispatch : testing::Test {
    Dispatch() { network.addListener(&log); }

    /// Each letter is an event.
    Names fire(std::string_view letters) {
        FiredEvents events(8);
        for (char const letter : letters) {
            // The letter must be a or b, the names in list, since the result of find is
            // dereferenced.
            events.add(*list->find({&letter, 1}), 0);
        }
        network.dispatchEvents(events);
        return log.take();
    }

    std::unique_ptr<EventList> list = eventList({{"a", {}}, {"b", {}}});
    Network network{nullptr};
    EventLog log;
};

TEST_F(Dispatch, FollowsEachNameThroughItsPhases) {
    EXPECT_THAT(fire("a"), ElementsAre("+a"));
    // The second b of the same dispatch already counts as a continuation.
    EXPECT_THAT(fire("bab"), ElementsAre("+b", "=a", "=b"));
    EXPECT_THAT(fire("b"), ElementsAre("=b", "-a"));
    EXPECT_THAT(fire("a"), ElementsAre("+a", "-b"));
    EXPECT_THAT(fire(""), ElementsAre("-a"));
    EXPECT_THAT(fire(""), ElementsAre());
}

TEST_F(Dispatch, ARestartOfTheNetworkEndsWhatIsActive) {
    fire("ab");
    network.reset();
    // The reset makes a end and start anew instead of continuing. The end of b, which did not
    // fire, comes last.
    EXPECT_THAT(fire("a"), ElementsAre("-a", "+a", "-b"));
    EXPECT_THAT(fire("a"), ElementsAre("=a"));
}

TEST_F(Dispatch, CountsAdditionsUnderEachName) {
    for (char const* const name : {"a", "a", "b"}) {
        network.addListener(&log, name);
    }
    EXPECT_THAT(fire("ab"), ElementsAre("+a", "+a", "+a", "+b", "+b"));
    network.removeListener(&log);
    // Removal without a name also took one addition from each name: a went from 2 to 1 and b from
    // 1 to 0, so one call is left.
    EXPECT_THAT(fire("ab"), ElementsAre("=a"));
    network.removeListener(&log, "b");
    network.removeListener(&log, "a");
    EXPECT_THAT(fire("ab"), ElementsAre());
}

TEST_F(Dispatch, AListenerMayRemoveItselfAndTheNext) {
    EventLog next;
    EventLog last;
    network.addListener(&next);
    network.addListener(&last);
    // Runs before next has had its turn. The listener after the two removed ones must not be
    // skipped.
    log.afterEach = [&] {
        network.removeListener(&log);
        network.removeListener(&next);
    };
    EXPECT_THAT(fire("ab"), ElementsAre("+a"));
    EXPECT_THAT(next.heard, ElementsAre());
    EXPECT_THAT(last.heard, ElementsAre("+a", "+b"));
}

TEST_F(Dispatch, AListenerThatIsAddedMeanwhileHearsTheNextOne) {
    std::vector<EventLog> added(10);
    size_t count = 0;
    // The copies in added refer back to this function, so they add listeners too. The first event
    // adds one; at the second, log and added[0] add one each, which makes 3.
    std::function<void()> const addAnother = [&] {
        if (count < added.size()) {
            added[count].afterEach = addAnother;
            network.addListener(&added[count++], "a");
        }
    };
    log.afterEach = addAnother;
    fire("a");
    EXPECT_EQ(count, 1u);
    fire("a");
    EXPECT_EQ(count, 3u);
    EXPECT_THAT(added[0].heard, ElementsAre("=a"));
}

TEST_F(Dispatch, NamesBeyondTheActiveSetOnlyEverStart) {
    // One name more than the active set holds. The names are the indices 0 to 32, so at the second
    // dispatch 31 continues, but 32 was not remembered and starts again.
    EventList many(EventDispatcher::maxActiveEvents + 1);
    FiredEvents events(many.count);
    for (Event& event : many) {
        event.assign(std::to_string(events.count()).c_str(), {});
        events.add(event, 0);
    }
    network.dispatchEvents(events);
    network.dispatchEvents(events);
    EXPECT_THAT(Names(log.heard.end() - 2, log.heard.end()), ElementsAre("=31", "+32"));
}

} // namespace
} // namespace anim::test
