/*
 * Tests native methods whose bodies are written in Lua. Finder::found passes its call to a
 * MessengerSlot, registerFinder exposes the class to scripts, and makeFinder creates a script
 * instance with a chosen handler. The tests call `found` from C++ and then check the number, the
 * Lua stack, the log or the objects' lifetime.
 */
#include "lua/bind/Namespace.h"
#include "lua/wrap/MessengerSlot.h"
#include "tests/support/MockRecorder.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/lua_host/LuaHost.h"

#include <thread>

namespace {

struct Finder {
    // Forwards to the connected handler and converts its result to int. With no handler, the slot
    // logs a fatal message that contains this name, and the result is 0.
    int found(Finder* peer, float number) {
        return _luawrap_foundMessenger.callPure("t::Finder::found", peer, number);
    }

    lua::wrap::MessengerSlot _luawrap_foundMessenger;
};

void registerFinder(lua_State* state) {
    // The native class goes under `t.luawrap`, while scripts derive from `t.Finder`, whose
    // instances hold the native object in `this`. `found` can be overridden; `twice` is passed on
    // to the native object.
    lua::bind::Namespace(state, "t.luawrap")
        .beginClass<Finder>("Finder")
        .constructor<>()
        .method("twice", [](Finder&, int number) { return 2 * number; })
        .messenger<&Finder::_luawrap_foundMessenger>("found");
    lua::wrap::defineScriptClass(state, "t.Finder", {"found"}, {"twice"});
}

class Messenger : public testing::Test {
protected:
    /// Makes the global `finder`, whose method `found(peer, number)` has this body.
    Finder& makeFinder(std::string const& body) {
        // The text has no line break before the body, so an error in it is reported at `test:1`.
        // The returned reference lasts as long as the native object, which the global `finder`
        // keeps alive.
        EXPECT_TRUE(lua.run("local Mine = class(t.Finder) function Mine:found(peer, number) " + body +
                            " end finder = Mine()"));
        return *luax::toNative<Finder>(lua.evaluate("finder.this"));
    }

    support::LuaHost lua{registerFinder};
    support::LogCapture log;
};

TEST_F(Messenger, GivesTheHandlersNumberOrZeroAndRestoresTheStack) {
    // 2.7 comes back as 2 because the result is cut to int. The second body gives 2 * 4 = 8 if
    // `peer` is the same native object as `self.this`. No result, a table or an error gives 0.
    for (auto [body, result] : {std::pair{"return number", 2},
                                {"return toVoidPtr(peer) == toVoidPtr(self.this) and self:twice(4)", 8},
                                {"", 0},
                                {"return {}", 0},
                                {"error('failed')", 0}}) {
        Finder& finder = makeFinder(body);
        // A value already on the stack must survive the call, so the height has to be 1
        // afterwards, not 0 or 2.
        lua_pushinteger(lua.state(), 99);
        EXPECT_EQ(finder.found(&finder, 2.7f), result) << body;
        EXPECT_EQ(lua_gettop(lua.state()), 1);
        lua_pop(lua.state(), 1);
    }
    EXPECT_EQ(log.count("test:1: failed"), 1u) << log.text();
}

TEST_F(Messenger, CountsAsUnsetOnceClearedOrCollectedAndIgnoresOtherValues) {
    // Assigning an unrelated value or deleting the messenger from a script leaves the handler
    // connected. Assigning nil clears it. A handler set up on a temporary table goes when that
    // table is collected, and in the last case the native object outlives its script instance.
    for (auto [change, isConnected] :
         {std::pair{"finder.this._luawrap_foundMessenger = finder.this", true},
          {"finder.this._luawrap_foundMessenger:delete()", true},
          {"finder.this._luawrap_foundMessenger = nil", false},
          {"EventsHandler.construct({}, finder.this, {'found'})", false},
          {"finder.messengers = nil EventsHandler.construct(finder, finder.this, {'found'})", true},
          {"this, finder = finder.this, nil", false}}) {
        Finder& finder = makeFinder("return 1");
        // Lua runs an object's finaliser in one collection and frees the object in a later one,
        // hence two.
        ASSERT_TRUE(lua.run(std::string(change) + " collectgarbage() collectgarbage()"));
        // Removes what the change itself may have logged, so that the check below sees the call
        // alone.
        log.clear();
        EXPECT_EQ(finder.found(nullptr, 0), isConnected) << change;
        EXPECT_EQ(
            log.contains(ovs::MSG_FATAL,
                         "no overload in lua for method t::Finder::found declared 'pure' in .lvc file!"),
            !isConnected);
    }
}

TEST_F(Messenger, ADroppedInstanceEndsWithoutBeingReportedAsIncomplete) {
    // The weak pointer becomes null when the native object is destroyed, which ends the loop
    // below.
    cstl::WeakPtr const finder = &makeFinder("return 1");
    // The small step multiplier spreads the collection over many steps, so calls fall between its
    // stages.
    ASSERT_TRUE(lua.run("finder = nil collectgarbage('setstepmul', 1)"));
    // Each step runs one finaliser at most, and native code may call between any two.
    while (finder) {
        finder->found(nullptr, 0);
        lua_gc(lua.state(), LUA_GCSTEP, 0);
    }
    EXPECT_THAT(log.texts(), testing::IsEmpty());
}

TEST_F(Messenger, ShowsItsHandlerToTheProfiler) {
    Finder& finder = makeFinder("");
    ASSERT_TRUE(lua.run("\n\nfinder.messengers[1]:setHandler(function() return 3 end)"));
    testing::NiceMock<support::MockRecorder> recorder;
    testing::InSequence const inOrder;
    EXPECT_CALL(recorder, enterNamed(testing::StrEq("test:3"), testing::_, testing::_));
    EXPECT_CALL(recorder, leave());
    EXPECT_EQ(finder.found(nullptr, 0), 3);
}

TEST_F(Messenger, AHandlerMayDestroyItsCaller) {
    // The handler destroys the native object whose method is still running. After it returns, the
    // call must not touch the slot again, yet must still deliver 5.
    Finder& finder =
        makeFinder("t.luawrap.Finder.__gc(self.this) self.messengers = nil collectgarbage() return 5");
    EXPECT_EQ(finder.found(nullptr, 0), 5);
}

TEST_F(Messenger, NeverEntersLuaFromAnotherThread) {
    Finder& finder = makeFinder("entered = true return 1");
    // The call gives 0 without running the handler. The join comes first, so the state is not read
    // while the other thread is still calling.
    std::thread([&] { EXPECT_EQ(finder.found(nullptr, 0), 0); }).join();
    EXPECT_TRUE(lua.run("assert(not entered)"));
}

} // namespace
