/*
 * Drives the input proxy with a simulated touch screen and hardware key, and checks which handler
 * is called, with which code, value and position. Handlers append what they receive to one list
 * shared with the fixture; frame() advances the touch screen, then the proxy, and hands that list
 * over for comparison, so the order of calls counts as much as their content. A handler can also
 * carry a reaction that runs inside the call, which lets a test destroy or re-register handlers
 * while the proxy is serving them. A few tests near the end use a swipe detector, the low-level
 * cursor and the Lua functors directly.
 */
#include "game/ui/InputHandler.h"
#include "game/ui/InputProxy.h"
#include "game/ui/LuaWrapper.h"
#include "game/ui/SwipeDetectorSwipeBased.h"
#include "os/tizen/Tackle.h"
#include "ovs/Settings.h"
#include "tests/support/input/TouchScreen.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/lua_host/LuaHost.h"
#include "tests/support/memory/AllocationCounter.h"
#include "tests/support/movies/MovieStage.h"

#include <gmock/gmock.h>

#include <functional>

namespace {

using namespace ui;
using testing::ElementsAre;
using testing::IsEmpty;

/// What a handler was called with. x and y are in hundredths.
struct Call {
    bool operator==(Call const&) const = default;

    // The initialisers in the tests rely on this order: Call{InputCode_CursorDown, 50, 25} sets x
    // and y, and value comes last. A field left out is zero, so Call{InputCode_Reject} also
    // demands the value 0.
    int code;
    long x = 0;
    long y = 0;
    int value = 0;
};

// GoogleMock prints mismatched calls through this operator; without it a failure would show raw
// bytes.
std::ostream& operator<<(std::ostream& stream, Call const& call) {
    return stream << call.code << '=' << call.value << '(' << call.x << ", " << call.y << ')';
}

using Calls = std::vector<Call>;

struct Handler : InputHandler {
    explicit Handler(Calls& calls) : calls(calls) {}

    void processInput(int code, int value, float x, float y) override {
        // Rounding makes exact comparison possible: a drag from 0.5 to 0.45 is recorded as -5
        // whatever the last bits of the float are.
        calls.push_back({code, std::lround(x * 100), std::lround(y * 100), value});
        // The reaction may destroy this handler, and the react member with it. The copy keeps the
        // function alive until it returns, and no member is touched afterwards.
        if (auto const reaction = react) {
            reaction();
        }
    }

    // A reference, so that several handlers record into one list in the order they are served, and
    // the record outlives a handler destroyed during the frame.
    Calls& calls;
    std::function<void()> react;
};

class Routing : public testing::Test {
protected:
    /// A frame of 20 milliseconds.
    Calls frame() {
        // The touches have to be advanced first, so that the proxy sees this frame's state of the
        // fingers.
        fingers.update();
        proxy.update(0.02f);
        // Returns what this frame recorded and leaves the list empty, so a bare frame() also
        // serves to discard calls a test does not care about.
        return std::exchange(calls, {});
    }

    Calls backKey() {
        os::tizen::hardwareKeyDownEvent.emit();
        return frame();
    }

    /// The left half of the screen is the character "bigPlayButton", which the handler watches.
    std::unique_ptr<swf::FlashRef> showButton() {
        // In a movie 200 wide, a touch at x = 0.2 falls on pixel 40, on the button, and one at 0.6
        // on pixel 120, on the backdrop. The caller has to hold the returned pointer for as long
        // as the button is to exist.
        builder::MovieBuilder menu("menu", 200, 100);
        menu.root().place(menu.rectangle({0, 0, 100, 100}, {.name = "bigPlayButton"}));
        menu.root().place(menu.rectangle({100, 0, 100, 100}, {.name = "backdrop"}));
        auto movie = stage.show(menu);
        stage.draw();
        // "Play" is only a part of the character's name, and that is enough to match it.
        adaptor.addFlashInstanceCharacterHandler(movie->getFlashInstance(), "Play");
        proxy.addCursorHandler(handler);
        return movie;
    }

    support::MovieStage stage{200, 100};
    support::TouchScreen fingers;
    InputProxy proxy;
    // Declared before the handler, which binds a reference to it. The proxy also precedes the
    // handler, so the handler is destroyed first.
    Calls calls;
    Handler handler{calls};
    InputAdaptor& adaptor = handler.getAdaptor();
};

// The value of the key's call is the number of the real device that supplied it: 0 at first, then
// 1 once device 0 is disabled.
TEST_F(Routing, TheBackKeyComesOnceFromTheFirstEnabledRealDevice) {
    InputMap& map = proxy.getInputMap();
    proxy.addHandler(handler);
    proxy.addCursorHandler(handler);
    EXPECT_THAT(backKey(), ElementsAre(Call{InputCode_Reject}));
    // The key counts for one frame and is not repeated in the next.
    EXPECT_THAT(frame(), IsEmpty());

    map.setRealDeviceEnabled(0, false);
    map.resetVirtualDevicesToNone();
    EXPECT_THAT(backKey(), ElementsAre(Call{.code = InputCode_Reject, .value = 1}));
    // All virtual devices were emptied above, so number 2 has no real device to read from until
    // some are added.
    adaptor.setDevice(2);
    EXPECT_THAT(backKey(), IsEmpty());
    // Neither 99 nor device 0, which is still disabled, answers, so the key arrives from 6
    // although it was added last.
    for (uint32_t const realDevice : {99, 0, 6}) {
        map.getVirtualDevice(2)->add(realDevice);
    }
    EXPECT_THAT(backKey(), ElementsAre(Call{.code = InputCode_Reject, .value = 6}));
    adaptor.setState(StateCode_AutoRepeat);
    EXPECT_THAT(backKey(), IsEmpty());
    adaptor.setState(StateCode_SingleFront);
    adaptor.setDevice(8);
    EXPECT_THAT(backKey(), IsEmpty());
}

// The newer handler listens to device 3, so the value in a call tells the two apart: 3 is the
// newer one, 0 the fixture's.
TEST_F(Routing, TheNewestHandlerComesFirstAndOneThatReturnsInTimeKeepsItsPlace) {
    support::LogCapture log;
    Handler newer(calls);
    newer.getAdaptor().setDevice(3);
    Calls const both{{.code = InputCode_Reject, .value = 3}, {InputCode_Reject}};
    proxy.addHandler(handler);
    proxy.addHandler(newer);
    // Removal makes the adaptor invalid at once, but its place in the order survives until the
    // next frame. Added again before that, the handler still comes second.
    proxy.delHandler(handler);
    EXPECT_FALSE(adaptor.isValid());
    proxy.addHandler(handler);
    EXPECT_EQ(backKey(), both);
    EXPECT_THAT(log.texts(ovs::MSG_WARNING), IsEmpty());

    proxy.delHandler(handler);
    // This frame passes while the handler is removed, so it loses its place. Adding it now makes
    // it the newest, and the expected order is reversed.
    frame();
    proxy.addHandler(handler);
    EXPECT_THAT(backKey(), ElementsAre(both[1], both[0]));

    // Two refusals, each logging the same message: the handler is already registered, and the
    // newer one has no codes left.
    proxy.addHandler(handler);
    newer.getAdaptor().clearCodes();
    proxy.addCursorHandler(newer);
    EXPECT_FALSE(newer.getAdaptor().isValidCursor());
    EXPECT_EQ(log.count("handler was already added or has no input codes"), 2u);
}

TEST_F(Routing, AHandlerMayRemoveDestroyOrAddHandlersWhileItIsServed) {
    crt::ComponentUse<ovss::Component> settings;
    ovssCreateKeyInt(nullptr, "ui.default");
    ovssWriteInt(nullptr, "ui.default", 1);
    Handler late(calls);
    auto unserved = std::make_unique<Handler>(calls);
    auto suicidal = std::make_unique<Handler>(calls);
    // The newest is served first, so the order of service is suicidal, handler, unserved.
    for (Handler* const each : {unserved.get(), &handler, suicidal.get()}) {
        each->getAdaptor().setCursorRect(0, 0, 1, 1);
        proxy.addCursorHandler(*each);
    }
    late.getAdaptor().setCursorRect(0, 0, 1, 1);
    cstl::WeakPtr<InputAdaptor> const orphan = &suicidal->getAdaptor();

    // Destroys the handler in the middle of its own call, then uses the proxy, which must still be
    // usable at that point.
    suicidal->react = [&] {
        suicidal.reset();
        EXPECT_TRUE(proxy.isDefaultUi());
    };
    // Removes the handler being served, adds another and destroys the one whose turn would come
    // next.
    handler.react = [&] {
        proxy.delCursorHandler(handler);
        proxy.addCursorHandler(late);
        unserved.reset();
    };
    fingers.press(0, 0.5f, 0.5f);
    // One call each from suicidal and handler. Neither gets the CursorDown that would follow,
    // unserved is gone before its turn, and late is not served in the frame that adds it.
    EXPECT_THAT(frame(),
                ElementsAre(Call{InputCode_CursorEnter, 50, 50}, Call{InputCode_CursorEnter, 50, 50}));
    EXPECT_FALSE(orphan);
    fingers.release(0, 0.5f, 0.5f);
    // Late is the only handler still registered, so this call is its own.
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorUp, 50, 50}));

    // The answer stays true although the setting has changed: it is not read afresh on each call.
    ovssWriteInt(nullptr, "ui.default", 0);
    EXPECT_TRUE(proxy.isDefaultUi());
}

// Calls within a frame follow the order of the adaptor's codes. After the changes below
// CursorDragEnter comes before CursorDragX, the reverse of the default order seen in
// ADragEndsWithItsOwnFinger.
TEST_F(Routing, ARectangleMeasuresADragFromItsStart) {
    adaptor.setCursorRect(0.25f, 0.25f, 0.5f, 0.5f);
    // The last code takes the place of this one, and so on, until that of the drag's start comes first.
    for (int const code : {39, 38, 37, 36, 35, 0}) {
        adaptor.delInputCode(code);
    }
    adaptor.addInputCode(InputCode_CursorDragLeave);
    proxy.addCursorHandler(handler);

    // The touch lies exactly on the edge y = 0.25, which counts as inside.
    fingers.press(0, 0.5f, 0.25f);
    EXPECT_THAT(frame(),
                ElementsAre(Call{InputCode_CursorEnter, 50, 25}, Call{InputCode_CursorDown, 50, 25}));
    fingers.move(0, 0.45f, 0.25f);
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorDragEnter}, Call{InputCode_CursorDragX, -5}));
    // Only y changes in this frame, yet x is reported as -5 again, because both distances run from
    // the start of the drag: 0.45 - 0.5 and 0.75 - 0.25.
    fingers.move(0, 0.45f, 0.75f);
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorLeave}, Call{InputCode_CursorDragX, -5},
                                     Call{InputCode_CursorDragY, 50}));
    fingers.release(0, 0.45f, 0.75f);
    frame();
    // The end of a drag reports a speed per second, taken from the last movement and not from the
    // whole drag: y moved 0.5 in 0.02 seconds, which is 25, or 2500 hundredths. In that frame x
    // stood still, hence 0.
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorDragLeave, 0, 2500}));

    // A press and release without movement never becomes a drag on a rectangle, so no
    // CursorDragLeave follows.
    fingers.press(0, 0.3f, 0.3f);
    frame();
    fingers.release(0, 0.3f, 0.3f);
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorUp, 30, 30}));
    EXPECT_THAT(frame(), IsEmpty());
}

TEST_F(Routing, ANewPressOnACharacterInheritsNothingFromTheLast) {
    auto const movie = showButton();
    // On a character the drag begins with the press itself, whereas a rectangle waits for
    // movement.
    Calls const press{
        {InputCode_CursorEnter, 20, 50}, {InputCode_CursorDown, 20, 50}, {InputCode_CursorDragEnter}};
    fingers.press(0, 0.2f, 0.5f);
    EXPECT_EQ(frame(), press);
    fingers.move(0, 0.6f, 0.5f);
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorLeave}, Call{InputCode_CursorDragX, 40}));
    fingers.release(0, 0.6f, 0.5f);
    // 0.4 in 0.02 seconds is 20 per second, or 2000 hundredths. The tap that follows must not end
    // with this speed.
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorDragLeave, 2000, 0}));
    frame();

    // Pressed and released within one frame.
    fingers.press(0, 0.2f, 0.5f);
    fingers.release(0, 0.2f, 0.5f);
    EXPECT_THAT(frame(), ElementsAre(press[0], press[1], Call{InputCode_CursorUp, 20, 50}, press[2]));
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorLeave}, Call{InputCode_CursorDragLeave, 0, 0}));
    EXPECT_THAT(frame(), IsEmpty());
}

// When the first thumb lifts, the cursor passes to the second, 0.6 further right. That jump must
// count neither as a drag for the one handler nor as a swipe for the other.
TEST_F(Routing, TwoThumbsThatLiftOneAfterTheOtherMoveNothing) {
    Handler swipes(calls);
    adaptor.setCursorRect(0, 0, 1, 1);
    proxy.addCursorHandler(handler);
    proxy.addHandler(swipes);
    fingers.press(1, 0.2f, 0.5f);
    fingers.press(2, 0.8f, 0.5f);
    frame();
    fingers.release(1, 0.2f, 0.5f);
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorUp, 20, 50}));
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorEnter, 80, 50}));
    frame();
    fingers.release(2, 0.8f, 0.5f);
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorUp, 80, 50}));
    EXPECT_THAT(frame(), IsEmpty());
}

// Finger 1 starts inside the rectangle and finger 2 outside. Once finger 1 has lifted, the
// movement of finger 2 must not continue its drag.
TEST_F(Routing, ADragEndsWithItsOwnFinger) {
    adaptor.setCursorRect(0, 0, 0.5f, 1);
    proxy.addCursorHandler(handler);
    fingers.press(1, 0.1f, 0.5f);
    fingers.press(2, 0.9f, 0.5f);
    frame();
    fingers.move(1, 0.2f, 0.5f);
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorDragX, 10}, Call{InputCode_CursorDragEnter}));
    fingers.release(1, 0.2f, 0.5f);
    frame();
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorDragLeave, 500, 0}));
    fingers.move(2, 0.8f, 0.5f);
    EXPECT_THAT(frame(), IsEmpty());
}

TEST_F(Routing, AQuickTouchClicksOnlyWhereItBothBeginsAndEnds) {
    auto const movie = showButton();
    fingers.press(0, 0.2f, 0.5f);
    frame();
    fingers.release(0, 0.2f, 0.5f);
    frame();
    fingers.press(0, 0.8f, 0.5f);
    fingers.release(0, 0.8f, 0.5f);
    // The CursorLeave belongs to the earlier touch on the button; the quick touch on the backdrop
    // adds nothing.
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorLeave}));

    fingers.press(0, 0.8f, 0.5f);
    fingers.release(0, 0.2f, 0.5f);
    // The touch ends on the button but began on the backdrop, so the button is entered without a
    // CursorDown or CursorUp.
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorEnter, 20, 50})) << "a slide within a slow frame";
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorLeave}));

    fingers.press(0, 0.2f, 0.5f);
    frame();
    fingers.release(0, 0.8f, 0.5f);
    EXPECT_THAT(frame(), testing::Not(testing::Contains(Call{InputCode_CursorUp, 80, 50})));
}

TEST_F(Routing, AListThatComesBackFromAnInterruptedDragDoesNotFling) {
    adaptor.setCursorRect(0, 0, 1, 1);
    proxy.addCursorHandler(handler);
    // Moves 0.2 in one frame, a speed of 10 per second. Each case below interrupts this drag and
    // expects it to end with speed 0 instead.
    auto const drag = [&] {
        fingers.press(0, 0.2f, 0.5f);
        frame();
        fingers.move(0, 0.4f, 0.5f);
        frame();
    };
    drag();
    // First case: the handler is away while the finger lifts, and hears of the end only after its
    // return.
    proxy.delCursorHandler(handler);
    frame();
    fingers.release(0, 0.4f, 0.5f);
    frame();
    frame();
    proxy.addCursorHandler(handler);
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorDragLeave, 0, 0}));

    drag();
    // Without the proxy's updates, as while input is disabled.
    fingers.release(0, 0.4f, 0.5f);
    fingers.update();
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorDragLeave, 0, 0}));

    drag();
    fingers.move(0, 0.9f, 0.5f);
    // The touch screen takes in the move to 0.9 before the proxy looks again, so the jump of 0.5
    // must not become a speed.
    fingers.update();
    frame();
    fingers.release(0, 0.9f, 0.5f);
    frame();
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorDragLeave, 0, 0})) << "nobody saw it move";
}

TEST_F(Routing, ForgetsAMovieThatIsDestroyedUnderTheFinger) {
    support::LogCapture log;
    auto movie = showButton();
    // "Button" matches the same character as "Play" did. The second registration is reported, and
    // the character still calls the handler once.
    adaptor.addFlashInstanceCharacterHandler(movie->getFlashInstance(), "Button");
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "Character handler was registered twice!"));
    // Destroys the movie within the first call, CursorEnter, so no CursorDown may follow, nor
    // anything on release.
    handler.react = [&] {
        movie.reset();
        stage.movies->unloadAll();
    };
    fingers.press(0, 0.2f, 0.5f);
    EXPECT_THAT(frame(), ElementsAre(Call{InputCode_CursorEnter, 20, 50}));
    fingers.release(0, 0.3f, 0.5f);
    EXPECT_THAT(frame(), IsEmpty());
}

TEST_F(Routing, ASwipeIsLongAndStraight) {
    struct Case {
        float x, y;
        Calls calls;
    };
    // Distances count from the press at (0.5, 0.5). Going 0.4 across with a drift of 0.05 is a
    // swipe; the same 0.4 with a drift of 0.2 is too crooked, and 0.25 is too short.
    Case const cases[] = {
        {0.9f, 0.55f, {{InputCode_CursorSwipeRight}}},
        {0.1f, 0.5f, {{InputCode_CursorSwipeLeft}}},
        {0.55f, 0.9f, {{InputCode_CursorSwipeDown}}},
        {0.5f, 0.1f, {{InputCode_CursorSwipeUp}}},
        {0.9f, 0.7f, {}},
        {0.75f, 0.5f, {}},
    };
    proxy.addHandler(handler);
    for (Case const& each : cases) {
        fingers.press(0, 0.5f, 0.5f);
        frame();
        fingers.release(0, each.x, each.y);
        // The swipe arrives one frame after the release, not with it.
        EXPECT_THAT(frame(), IsEmpty());
        EXPECT_EQ(frame(), each.calls) << each.x << ' ' << each.y;
    }
}

TEST_F(Routing, TheOtherDetectorReadsTheDevicesSwipes) {
    SwipeDetectorSwipeBased detector;
    for (uint32_t const direction : {0, 1, 2}) {
        fingers.device().rpc_applySwipeAction({direction});
    }
    fingers.update();
    detector.update(20, {});
    // Three directions go in, but only right and up are reported.
    EXPECT_THAT((std::array{detector.isSwipeLeft(), detector.isSwipeRight(), detector.isSwipeUp(),
                            detector.isSwipeDown()}),
                ElementsAre(false, true, true, false));
}

TEST_F(Routing, TheCursorAllowsForAViewportInTheMiddleOfTheDisplay) {
    stage.screen.device().setViewport({.x = 10, .width = 180, .height = 100});
    fingers.press(0, 0.5f, 0.5f);
    fingers.update();
    // Half of 200 pixels is 100, less the 10 by which the viewport is shifted.
    EXPECT_EQ(InputCursorLowLevel().getPixelPosition(), math::Vector2(90, 50));
}

TEST_F(Routing, AFrameOfThirtyTwoTouchesAllocatesNothing) {
    auto const movie = showButton();
    // Room is made before counting starts, so that recording calls does not allocate. For the same
    // reason the loop does not use frame(), which would give this buffer away.
    calls.reserve(100);
    support::AllocationCounter allocations;
    for (auto const action :
         {&support::TouchScreen::press, &support::TouchScreen::move, &support::TouchScreen::release}) {
        for (uint32_t id = 0; id < 32; ++id) {
            (fingers.*action)(id, 0.2f, 0.5f);
        }
        fingers.update();
        proxy.update(0.02f);
    }
    EXPECT_EQ(allocations.count(), 0u) << allocations.report();
    // The press of a single finger already gives three calls, so five in all shows that 32 touches
    // are not reported one by one.
    EXPECT_EQ(calls.size(), 5u);
}

TEST(Functors, HaveTwoSlotsThatARestartEmpties) {
    support::LuaHost lua;
    LuaWrapper();
    // Slots run from 0 and an index of 0.5 is cut to 0, so "a" is called before "b" although it
    // was registered later. The second run finds slot 0 cleared and adds only "b", which makes
    // "abb". Bad arguments to registerHandler raise no error, but an error inside a handler
    // reaches the caller of spikeFunctors.
    EXPECT_TRUE(lua.run(R"(
        local calls = ""
        registerHandler(getFunctor(1), function() calls = calls .. "b" end)
        registerHandler(getFunctor(0.5), function() calls = calls .. "a" end)
        assert(getFunctor(2) == nil and getFunctor(-1) == nil)
        registerHandler(io.stdout, error)
        registerHandler(error)
        spikeFunctors()
        registerHandler(getFunctor(0), nil)
        spikeFunctors()
        registerHandler(getFunctor(0), error)
        assert(not pcall(spikeFunctors))
        assert(calls == "abb", calls))"));
    lua.restart();
    LuaWrapper();
    // Slot 0 last held Lua's error function, so this would fail if the slots survived the restart.
    EXPECT_TRUE(lua.run("spikeFunctors()"));
}

} // namespace
