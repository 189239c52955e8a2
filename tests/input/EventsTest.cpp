/*
 * Tests input events, which are conditions built on top of one another and evaluated frame by
 * frame by their group, and key bindings. A test sets key values or touches, advances the group,
 * and then compares an event's state and value. The order matters, because an event shows what
 * held at the last update. Bindings take another path: a handler is updated with the device
 * manager and turns matching combinations of keys into a value and flags.
 */
#include "game/inp/EventGroup.h"
#include "game/inp/KeyHandler.h"
#include "game/inp/events/EdgeEvents.h"
#include "game/inp/events/GestureEvents.h"
#include "game/inp/events/KeyEvents.h"
#include "game/inp/events/LogicEvents.h"
#include "game/inp/events/TimedEvents.h"
#include "game/inp/events/TouchEvents.h"
#include "tests/support/WaitUntil.h"
#include "tests/support/input/TestKeyboard.h"
#include "tests/support/input/TouchScreen.h"
#include "tests/support/log/LogCapture.h"

#include <gmock/gmock.h>

#include <functional>

namespace {

using support::TestKeyboard;
using namespace inp;

class Events : public testing::Test {
protected:
    // Goes on above 0.4 and off below 0.15. The value is measured from the upper threshold: 0.7
    // gives (0.7 - 0.4) / (1 - 0.4) = 0.5.
    EVENT* key(int code) { return new EVENT_KEY(&group, DeviceType::Keyboard, code, 0.4f, 0.15f); }

    /// One frame of a second for each character. A digit holds that key down, '#' holds key 0 and '.' none.
    /// The answer has '#' where the event signals.
    std::string play(EVENT* event, std::string_view frames) {
        std::string signals;
        for (char const frame : frames) {
            // A character describes the whole keyboard, so the key of the frame before is let go
            // first.
            keyboard.keys.fill(0);
            if (frame != '.') {
                keyboard.keys[frame == '#' ? 0 : frame - '0'] = 1;
            }
            group.update(1);
            signals += event->refresh() ? '#' : '.';
        }
        return signals;
    }

    /// The event's state and value in the next frame, with key 0 at this value.
    auto read(EVENT* event, float keyValue) {
        keyboard.keys[0] = keyValue;
        group.update(1);
        // Read without refresh, so an event that has no place in the group would show an old state
        // here.
        return std::pair(event->state, event->value.x);
    }

    support::TouchScreen screen;
    TestKeyboard& keyboard = *screen.manager->createDevice<TestKeyboard>();
    // The table of cases below makes 59 events. A full group logs a message and no longer updates
    // what is added, so a much longer table would need more places.
    EVENT_GROUP group{&*screen.manager, 100};
};

auto is(bool state, float value) {
    // The tolerance shrinks with the value. An expected 0 must be met exactly, which tells it from
    // the 0.000001 of a key between its thresholds.
    return testing::Pair(state, testing::FloatNear(value, std::abs(value) * 1e-4f));
}

TEST_F(Events, EachKindSignalsInItsOwnFrames) {
    auto const repeating = [&] {
        // A press signals at once. The first repeat comes after firstDelay and one period, 3 + 2
        // seconds, in frame 5, and the next in frame 7. A new press starts over.
        auto* const event = new EVENT_AUTOREPEAT(&group, key(0));
        event->firstDelay = 3;
        event->period = 2;
        return event;
    };
    // The frame of the press counts towards the 3 seconds, so a start in frame 0 signals in frames
    // 2 and 3. A mode that restarts while waiting takes the key still held in frame 1 as a new
    // start, and signals from frame 3.
    auto const delay = [&](EVENT_DELAY::Mode mode) { return new EVENT_DELAY(&group, key(0), 3, 1, mode); };
    // A first press of two frames counts and one of five is too long. A second press may come four
    // frames after the start of the first, but eight is too late. The event signals for as long as
    // the second press is held.
    auto const doubleClick = [&] { return new EVENT_DBLCLICK(&group, key(0), 2, 4); };
    // The turn goes through keys 2, 3, 0 and 1. It counts if key 1 is reached in frame 6, but no
    // longer in frame 7, the eighth second.
    auto const rotator = [&] { return new EVENT_ROTATOR(&group, key(0), key(1), key(2), key(3), 8); };

    struct Case {
        char const* name;
        // Called when the case is played, so the event has not lived through the frames of earlier
        // cases.
        std::function<EVENT*()> make;
        char const* keys;
        // Has one character for each of keys. In "rate", 0.25 a second allows a signal every four
        // frames, here in frames 3 and 7. In "longer", the press of two frames is too short, and
        // the one from frame 3 completes its three seconds in frame 5.
        char const* signals;
    };
    // clang-format off
    Case const cases[] = {
        {"not",         [&] { return new EVENT_NOT(&group, key(0)); },                   ".##.", "#..#"},
        {"or",          [&] { return new EVENT_OR(&group, key(0), key(1)); },            ".012", ".##."},
        {"and",         [&] { return new EVENT_AND(&group, key(0), new EVENT_NOT(&group, key(1))); }, ".01", ".#."},
        {"front",       [&] { return new EVENT_SINGLE_FRONT(&group, key(0)); },          ".###.#", ".#...#"},
        {"back",        [&] { return new EVENT_SINGLE_BACKSIDE(&group, key(0)); },       ".##..#.", "...#..#"},
        {"switch",      [&] { return new EventSwitch(&group, key(0)); },                 ".#..#.##", ".###..#."},
        {"only once",   [&] { return new EventNonReSignaling(&group, key(0)); },         "..##.##", "..##..."},
        {"limited",     [&] { return new EventTimeLimited(&group, key(0), 1.5f); },      "####.#", "##...#"},
        {"longer",      [&] { return new EVENT_LONGER(&group, key(0), 3); },             "##.####.", ".....##."},
        {"rate",        [&] { return new EventPerSecondLimited(&group, key(0), 0.25f, false); }, ".#######", "...#...#"},
        {"primed rate", [&] { return new EventPerSecondLimited(&group, key(0), 0.25f, true); },  ".#####.#", ".#..#..#"},
        {"interrupt",   [&] { return new EVENT_KEY_INTERRUPT(&group, &keyboard, 0, 2.5f, 0.4f, 0.15f); },
                                                                                         ".#####.#", ".#..#..#"},
        {"autorepeat",  repeating,                                                       "#########.#", "#....#.#..#"},
        {"delay",       [&] { return delay(EVENT_DELAY::RestartNever); },                "##.#....", "..##...."},
        {"delay, restarted early", [&] { return delay(EVENT_DELAY::RestartWhileWaiting); }, "##......", "...##..."},
        {"delay, restarted late",  [&] { return delay(EVENT_DELAY::RestartWhileOn); },   "##.#....", "..#..##."},
        {"delay, restarted twice", [&] { return delay(EVENT_DELAY::RestartAlways); },    "##..#....", "...#..##."},
        {"double click",           doubleClick,                                          "##..##.##.", "....##...."},
        {"short first click",      doubleClick,                                          "#...#.", "....#."},
        {"long first click",       doubleClick,                                          "#####.#.", "........"},
        {"late second click",      doubleClick,                                          "##......#.", ".........."},
        {"turn",                   rotator,                                              "2233001.", "......#."},
        {"slow turn",              rotator,                                              "22223301", "........"},
        {"turn the other way",     rotator,                                              "22110033", "........"},
    };
    // clang-format on
    for (Case const& each : cases) {
        // The case before may have left its last key down, which must not be held while the new
        // event is made.
        keyboard.keys.fill(0);
        EXPECT_EQ(play(each.make(), each.keys), each.signals) << each.name;
    }
}

TEST_F(Events, AKeyKeepsItsStateBetweenItsThresholds) {
    EVENT* const event = key(0);
    // Between the thresholds the value is tiny but not 0, whether the state is on or off. The same
    // reading two lines below differs in state alone.
    EXPECT_THAT(read(event, 0.3f), is(false, 0.000001f));
    EXPECT_THAT(read(event, 0.7f), is(true, 0.5f));
    EXPECT_THAT(read(event, 0.3f), is(true, 0.000001f));
    EXPECT_THAT(read(event, 0.1f), is(false, 0));
    // The sign is kept and the size is limited to 1.
    EXPECT_THAT(read(event, -2), is(true, -1));
    keyboard.activate(false);
    EXPECT_THAT(read(event, 1), is(false, 0));
}

TEST_F(Events, ValuesPassThroughTheCombinations) {
    keyboard.keys[1] = 1;
    // Key 1 is fully down and worth 1, yet the weaker key 0 sets the value.
    EXPECT_THAT(read(new EVENT_AND(&group, key(0), key(1)), 0.7f), is(true, 0.5f));
    EXPECT_THAT(read(new EVENT_AND(&group, new EVENT_NOT(&group, key(2)), key(0)), 0.7f), is(true, 0.5f));
    EXPECT_THAT(read(new EVENT_OR(&group, key(0), key(2)), 0.7f), is(true, 0.5f));

    // Compares the key's value, not its raw reading. 0.7 is worth 0.5 and stays under 0.8, while
    // 0.95 is worth 0.92 and switches on with a full 1. A second 0.7 keeps it on, and 0.45, worth
    // 0.08, falls below 0.3 and switches it off.
    EVENT* const clamp = new EVENT_CLAMP(&group, key(0), 0.8f, 0.3f);
    EXPECT_THAT(read(clamp, 0.7f), is(false, 0));
    EXPECT_THAT(read(clamp, 0.95f), is(true, 1));
    EXPECT_THAT(read(clamp, 0.7f), is(true, 1));
    EXPECT_THAT(read(clamp, 0.45f), is(false, 0));

    EVENT* const steps = new EVENT_KEY_UNI_INTERRUPT(&group, DeviceType::Keyboard, 0, 0, 0.4f, 0.15f);
    EXPECT_THAT(read(steps, 0.9f), is(false, 0));
    EXPECT_THAT(read(steps, -2), is(false, -0.000001f));
    EXPECT_THAT(read(steps, 2), is(true, 1));

    // A reading of 0.2 is still at rest. 0.6 gives (0.6 - 0.2) / (1 - 0.2) = 0.5, with the sign
    // reversed for this key.
    EVENT* const stick = new EVENT_JOYSTICK(&group, &keyboard, 4, 5, 0, 6, 0.2f);
    EXPECT_THAT(read(stick, 0.2f), is(false, 0));
    EXPECT_THAT(read(stick, 0.6f), is(true, -0.5f));
}

TEST_F(Events, TouchesAndSwipesSignal) {
    // A negative width reaches to the left, so this area has x from 0.25 to 0.5. The touch is
    // exactly on its corner and counts as inside.
    EVENT* const inside = new TouchEvent(&group, &screen.device(), 0.5f, 0.5f, -0.25f, 0.25f);
    EVENT* const beside = new TouchEvent(&group, &screen.device(), 0.5f, 0.5f, 0.25f, 0.25f);
    EVENT* const swipe = new SwipeEvent(&group, &screen.device(), TouchDevice::SwipeDown);
    EVENT* const deviceless = new SwipeEvent(&group, nullptr, TouchDevice::SwipeDown);
    screen.press(0, 0.25f, 0.75f);
    screen.device().rpc_applySwipeAction({TouchDevice::SwipeDown});
    // The queued actions must reach the device before the group looks at it.
    screen.update();
    group.update(1);
    EXPECT_THAT((std::array{inside->state, beside->state, swipe->state, deviceless->state}),
                testing::ElementsAre(true, false, true, false));
}

TEST_F(Events, OneBeyondTheCapacityIsEvaluatedOnlyWhenItIsRead) {
    support::LogCapture log;
    EVENT_GROUP small(&*screen.manager, 2);
    EVENT* const placeholder = new EVENT_KEY(&small, &keyboard, 1, 0.4f, 0.15f);
    EVENT* const source = new EVENT_KEY(&small, &keyboard, 0, 0.4f, 0.15f);
    // The first two events fill both places, so this one is refused and logged.
    EVENT* const surplus = new EventSwitch(&small, source);
    EXPECT_THAT(log.texts(),
                testing::ElementsAre("Not enough place to register object in collection InputEvents"));
    delete placeholder;
    // It takes the place before its source's.
    EVENT* const early = new EventSwitch(&small, source);

    keyboard.keys[0] = 1;
    small.update(1);
    // The group comes to this event before its source, and it is right all the same, because
    // reading the source brings that up to date first.
    EXPECT_TRUE(early->state);
    EXPECT_FALSE(surplus->state);
    EXPECT_TRUE(surplus->refresh());
    EXPECT_TRUE(surplus->refresh()) << "once a frame";
}

class KeyBindings : public Events {
protected:
    KeyCombination combination(std::initializer_list<int> codes) const {
        KeyCombination made{.codes = {}, .type = DeviceType::Keyboard, .device = &keyboard};
        for (int const code : codes) {
            made.codes.push_back(code);
        }
        return made;
    }

    // Updates the handler before it reads, so looking at two bindings in turn takes two updates.
    auto next(int index) {
        handler.update(*screen.manager);
        return std::pair(handler.getBinding(index)->value, handler.getBinding(index)->flags);
    }

    static constexpr uint32_t matched = KeyHandler::HasValue | KeyHandler::Pressed;
    KeyHandler handler{2};
};

TEST_F(KeyBindings, ALongerCombinationUsesItsKeysUp) {
    ASSERT_TRUE(handler.addCombination(0, combination({3})));
    ASSERT_TRUE(handler.addCombination(1, combination({3, 58})));
    ASSERT_TRUE(handler.addCombination(1, combination({999})));
    // With two bindings, the valid indices are 0 and 1.
    EXPECT_FALSE(handler.addCombination(2, combination({3})));
    // The last code is named first, and code 0 is left out.
    EXPECT_EQ(combination({3, 0, 58}).getName('+'), "K58+K3");
    EXPECT_EQ(KeyCombination().getName('+'), "???");

    keyboard.keys[3] = 0.5f;
    EXPECT_EQ(next(0), std::pair(0.5f, matched | KeyHandler::FromButton));
    keyboard.keys[58] = 0.5f;
    // The combination of 3 and 58 now claims key 3, so the binding to 3 alone has neither a value
    // nor a flag.
    EXPECT_EQ(next(0), std::pair(0.0f, 0u));
    // The values of the keys are multiplied: 0.5 * 0.5.
    EXPECT_EQ(next(1).first, 0.25f);
    handler.reset(1);
    EXPECT_EQ(next(0).first, 0.5f);
}

TEST_F(KeyBindings, TheModeDecidesWhatAMatchIsWorth) {
    handler.addCombination(0, combination({3}));
    KeyHandler::Binding& binding = *handler.getBinding(0);
    keyboard.keys[3] = 0.5f;

    binding.mode = KeyHandler::Mode::Digital;
    EXPECT_EQ(next(0), std::pair(1.0f, matched | KeyHandler::Counted));
    binding.mode = KeyHandler::Mode::Relative;
    // This key reports a position and not a movement, so the press is seen but is worth nothing.
    // The unary plus makes the flag a plain number for the pair.
    EXPECT_EQ(next(0), std::pair(0.0f, +KeyHandler::Pressed));
    keyboard.keyFlags = KeyIsAxis | KeyIsRelative;
    EXPECT_EQ(next(0), std::pair(0.5f, matched | KeyHandler::FromAxis | KeyHandler::FromRelativeKey));

    // Replaces the settings as a whole, so fields not named here return to their defaults. The
    // combination survives this and still matches.
    binding = {.mode = KeyHandler::Mode::Autorepeat, .repeatDelay = 1, .repeatPeriod = 1'000'000};
    EXPECT_EQ(next(0).first, 1);
    // Each try updates the handler, so the wait ends in the very update that repeats. The next one
    // gives 0, since the long period has only begun.
    EXPECT_TRUE(support::waitUntil([&] { return next(0).first == 1; }));
    EXPECT_EQ(next(0).first, 0);
    keyboard.keys[3] = 0;
    // The handler has to see the key up once, or the old press would simply go on.
    next(0);
    keyboard.keys[3] = 1;
    EXPECT_EQ(next(0).first, 1) << "a new press counts at once";
}

} // namespace
