/*
 * Tests the input layer on a simulated touch screen and on keyboards whose key values are set by
 * hand. Presses, moves and releases are queued and reach the list of touches with the next update,
 * so a test queues actions, updates, and then reads the list. Key values need no such step and can
 * be read at once. The later tests send touches through the platform's own event source and run
 * key sequence handlers by text commands.
 */
#include "game/dbg/CheatInput.h"
#include "game/inp/HandleKeySeq.h"
#include "game/inp/HandleKeySeqCollection.h"
#include "game/input/Utilities.h"
#include "game/reloader/ScriptReloader.h"
#include "os/tizen/Tackle.h"
#include "tests/support/input/TestKeyboard.h"
#include "tests/support/input/TouchScreen.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/lua_host/LuaHost.h"

#include <gmock/gmock.h>

namespace {

using inp::DeviceType;
using inp::TouchDevice;
using support::TestKeyboard;
using testing::ElementsAre;

class Devices : public testing::Test {
protected:
    /// Each listed touch as its id, then '+' if it is new and '-' if it has ended.
    std::string nextTable() const {
        // Updates first, so a call uses up a frame: two calls in a row describe two different
        // frames.
        screen.update();
        std::string text;
        for (TouchDevice::TouchRecord const& touch : inp::currentTouches()) {
            text += std::to_string(touch.id) + (touch.isNew() ? "+" : "") + (touch.isDown() ? " " : "- ");
        }
        return text;
    }

    support::TouchScreen screen;
    // Refers into screen and must stay declared after it, because members are initialised in the
    // order of their declaration.
    inp::Manager& manager = *screen.manager;
};

TEST_F(Devices, AreFoundByNameUpToTenAndStandStillWhileDisabled) {
    EXPECT_EQ(manager.findDevice("tOUCH"), manager.getDevice(0));
    EXPECT_EQ(manager.findDevice(nullptr), nullptr);
    EXPECT_EQ(manager.findDevice("Touc"), nullptr);
    EXPECT_FALSE(manager.addDevice(nullptr));

    TestKeyboard* const first = manager.createDevice<TestKeyboard>();
    // Ends when the manager is full and returns null. The touch device and nine keyboards make
    // ten.
    while (manager.createDevice<TestKeyboard>()) {
    }
    EXPECT_EQ(manager.getDeviceCount(), 10);
    // The keyboards share one name, and the one created first answers to it.
    EXPECT_EQ(manager.findDevice("keys"), first);
    EXPECT_EQ(manager.getDevice(-1), nullptr);
    EXPECT_EQ(manager.getDevice(10), nullptr);

    manager.update();
    manager.enable(false);
    manager.update();
    // Still 1 after two updates, because the disabled manager did not pass the second one on.
    EXPECT_EQ(first->lastFrame, 1u);
    manager.enable(true);
    manager.update();
    EXPECT_EQ(first->lastFrame, 2u);
}

TEST_F(Devices, TheStrongestActiveKeyOfATypeWins) {
    TestKeyboard& first = *manager.createDevice<TestKeyboard>();
    TestKeyboard& second = *manager.createDevice<TestKeyboard>();
    first.keys[61] = -0.8f;
    second.keys[61] = 0.5f;
    // Strength is the distance from 0: 0.8 beats 0.5, and the answer keeps its sign.
    EXPECT_EQ(input::getDeviceValue(DeviceType::Keyboard, 61), -0.8f);
    first.activate(false);
    EXPECT_EQ(input::getDeviceValue(DeviceType::Keyboard, 61), 0.5f);
    // The nearest codes outside the range, one on either side, read as 0.
    for (int const code : {-1, TestKeyboard::keyCount}) {
        EXPECT_EQ(input::getDeviceValue(DeviceType::Keyboard, code), 0);
    }
    EXPECT_EQ(input::getDeviceValue(DeviceType::Touch, 61), 0);
}

TEST_F(Devices, ATouchIsListedFromItsPressToItsRelease) {
    screen.time = 2;
    for (uint32_t const id : {7, 8, 9}) {
        screen.press(id, 0.1f, 0.2f);
    }
    screen.move(5, 0, 0);
    // The presses are still queued here. The move of finger 5, which was never pressed, adds no
    // touch even after the update.
    EXPECT_EQ(screen.device().getTouchCount(), 0u);
    EXPECT_EQ(nextTable(), "7+ 8+ 9+ ");
    EXPECT_EQ(screen.device().readKey(TouchDevice::KeyAny), 1);

    screen.time = 2.5f;
    screen.release(7, 0, 0);
    screen.release(8, 0, 0);
    screen.move(9, 0.3f, 0.4f);
    screen.press(1, 0, 0);
    screen.release(1, 0, 0);
    // Fingers 7 and 8 stay listed for the frame in which they end. Finger 1 is shown too, with
    // both signs, though its press and release fell into one frame.
    EXPECT_EQ(nextTable(), "7- 8- 9 1+- ");
    TouchDevice::TouchRecord const& moved = *screen.device().findTouch(9);
    EXPECT_EQ(moved.previousPosition(), math::Vector2(0.1f, 0.2f));
    EXPECT_EQ(moved.position(), math::Vector2(0.3f, 0.4f));
    // Pressed at 2 and last updated at 2.5.
    EXPECT_EQ(moved.heldTime, 0.5f);

    EXPECT_EQ(nextTable(), "9 ");
    EXPECT_EQ(screen.device().getTouch(0)->previousPosition(), math::Vector2(0.3f, 0.4f));
    EXPECT_EQ(screen.device().getTouch(1), nullptr);

    screen.press(9, 0, 0);
    EXPECT_EQ(nextTable(), "9+ ") << "a second press starts the touch anew";
    // With the release after the loop this queues release, press, release, press, release. A press
    // that follows a release of the same finger has to wait for the next frame, so the queue takes
    // three frames to empty.
    for (int tap = 0; tap < 2; ++tap) {
        screen.release(9, 0, 0);
        screen.press(9, 0, 0);
    }
    screen.release(9, 0, 0);
    EXPECT_EQ(nextTable(), "9- ");
    EXPECT_EQ(nextTable(), "9+- ") << "no press or release hides another";
    EXPECT_EQ(nextTable(), "9+- ");
    // Finger 9 is still listed but has ended, so it does not count as a touch.
    EXPECT_EQ(screen.device().readKey(TouchDevice::KeyAny), 0);
}

TEST_F(Devices, ButtonsAndSwipesLastAsLongAsTheyAreReported) {
    TouchDevice& device = screen.device();
    device.rpc_applyTouchAction({TouchDevice::Action::Begin, 0, 0, 0, 0, 2});
    device.rpc_applySwipeAction({TouchDevice::SwipeUp});
    device.rpc_applySwipeAction({4});
    screen.update();
    EXPECT_THAT(std::vector(device.getKeyValues(), device.getKeyValues() + 5), ElementsAre(0, 0, 1, 0, 1));
    EXPECT_STREQ(device.getKeyName(TouchDevice::KeyAny), "KEY_TOUCH_ANY");
    EXPECT_TRUE(device.isSwiped(TouchDevice::SwipeUp));
    EXPECT_FALSE(device.isSwiped(4));
    screen.update();
    EXPECT_FALSE(device.isSwiped(TouchDevice::SwipeUp));
}

TEST_F(Devices, AFloodOfActionsLosesNoPressOrReleaseOfThirtyTwoFingers) {
    support::LogCapture log;
    std::string expected;
    // Goes one past the limit, so that the last press finds no room.
    for (uint32_t id = 0; id <= TouchDevice::maxTouches; ++id) {
        for (int step = 0; step < 30; ++step) {
            // Moves the finger pressed before this one. For id 0 the unsigned subtraction wraps
            // round to the largest value, a finger that is not down.
            screen.move(id - 1, 0.5f, 0.5f);
        }
        screen.press(id, 0, 0);
    }
    for (uint32_t id = 0; id < TouchDevice::maxTouches; ++id) {
        if (id % 2 == 0) {
            screen.release(id, 1, 1);
        }
        expected += std::to_string(id) + (id % 2 == 0 ? "+- " : "+ ");
    }
    EXPECT_EQ(nextTable(), expected);
    EXPECT_THAT(log.texts(), ElementsAre("not enough place to store touches"));
}

TEST_F(Devices, AKeyReloadsTheScriptsOncePerPress) {
    static int reloads = 0;
    TestKeyboard& keyboard = *manager.createDevice<TestKeyboard>();
    lua::ScriptReloader reloader;
    reloader.reloadEvent.connect([] { ++reloads; });
    // The first 1 reloads. The second 1 and the dip to 0.3 belong to the same press, so the third
    // 1 changes nothing. 0.1 counts as a release, which lets 0.5 reload again.
    for (float const value : {0.0f, 1.0f, 1.0f, 0.3f, 1.0f, 0.1f, 0.5f}) {
        keyboard.keys[5] = value;
        reloader.update(0);
    }
    EXPECT_EQ(reloads, 2);
}

TEST_F(Devices, FourFingersBringUpTheCheatKeyboardAndItsKeyPutsItAway) {
    support::LuaHost lua;
    TestKeyboard& keyboard = *manager.createDevice<TestKeyboard>("ScreenKeyboard");
    keyboard.activate(false);
    dbg::CheatInput cheats;
    cheats.registerListener(lua.evaluate("{ onCheatPressed = function() cheated = true end }"));
    cheats.setEnabled(true);
    for (uint32_t id = 0; id < 4; ++id) {
        // Checked before every press, so three fingers must not be enough.
        EXPECT_FALSE(keyboard.isActive());
        screen.press(id, 0, 0);
        screen.update();
        cheats.update(0);
    }
    EXPECT_TRUE(keyboard.isActive());

    keyboard.keys[61] = 1;
    cheats.update(0);
    EXPECT_TRUE(lua.run("assert(cheated)"));
    EXPECT_FALSE(keyboard.isActive());
}

TEST(PlatformTouches, ACancelledOneEndsAndNoneComesOnceTheDeviceHasGone) {
    using os::tizen::Tackle;
    // Has to outlive the screen below, since its connections are counted after the screen has
    // gone.
    cstl::ScopedSingleton<Tackle> tackle;
    {
        support::TouchScreen screen;
        tackle->touchEvent.emit({3, Tackle::Touch::Pressed, 0.25f, 0.5f, 1});
        tackle->touchEvent.emit({3, Tackle::Touch::Cancelled, 0.75f, 0.5f, 2});
        screen.update();
        EXPECT_FALSE(screen.device().findTouch(3)->isDown());
    }
    EXPECT_EQ(tackle->touchEvent.connectionCount(), 0u);
    EXPECT_TRUE(inp::currentTouches().empty());
}

struct RecordedSequence : inp::HandleKeySeq {
    using HandleKeySeq::HandleKeySeq;
    void handle(char const* name) override { calls.push_back(name); }

    std::vector<std::string> calls;
};

TEST(KeySequences, TheCommandRunsAHandlerByAnyOfItsNames) {
    gmp::HandlerCollections kernel;
    cstl::ScopedSingleton<inp::HandleKeySeqCollection> registry;
    auto handler = std::make_unique<RecordedSequence>("back");
    EXPECT_TRUE(handler->registerAs("seventeen_letters"));
    // One character more than the 17 that were just accepted.
    EXPECT_FALSE(handler->registerAs("seventeen_letters+"));

    // Case does not matter and quotes are allowed, but exactly one complete name is needed. A
    // longer command word is not a failure: it is reported as belonging to someone else.
    std::pair<char const*, gmp::CommandResult> const commands[] = {
        {"keyseq BACK", gmp::CMD_DONE},  {"KeySeq \"seventeen_letters\"", gmp::CMD_DONE},
        {"KeySeq", gmp::CMD_FAILED},     {"KeySeq back back", gmp::CMD_FAILED},
        {"KeySeq bac", gmp::CMD_FAILED}, {"KeySequence back", gmp::CMD_NOT_MINE},
    };
    for (auto const& [line, result] : commands) {
        EXPECT_EQ(gmp::dispatchCommand(line), result) << line;
    }
    // The handler receives the name as it was registered, not as it was typed: BACK arrives as
    // back.
    EXPECT_THAT(handler->calls, ElementsAre("back", "seventeen_letters"));

    // The constructor registered "back" and the test one more. A repeated name is accepted and
    // takes a place of its own, so the loop runs until 100 places are filled.
    int names = 2;
    while (handler->registerAs("more")) {
        ++names;
    }
    EXPECT_EQ(names, 100);
    handler.reset();
    // The names went with their handler, which also makes room for the new one below.
    EXPECT_EQ(gmp::dispatchCommand("KeySeq back"), gmp::CMD_FAILED);
    EXPECT_TRUE(inp::HandleKeySeq().registerAs("again"));
}

} // namespace
