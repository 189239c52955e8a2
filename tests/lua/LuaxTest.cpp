/*
 * Runs script snippets in a live Lua state and reads the results back through the luax wrappers,
 * covering conversion, lifetime, calls, iteration and cached tables. The fixture supplies the
 * state and a log capture, so a test can check both the native value and whether a mismatch was
 * reported. Teardown checks that the Lua stack is empty, so a wrapper that leaves a value behind
 * fails the test that used it.
 */
#include "luax/CachedTable.h"
#include "luax/Function.h"
#include "luax/InteropManager.h"
#include "luax/TableIterator.h"
#include "tests/support/log/LogCapture.h"
#include "tests/support/lua_host/LuaHost.h"

#include <gmock/gmock.h>

namespace {

using luax::InteropManager;
using luax::Object;
using testing::ElementsAre;

class Luax : public testing::Test {
protected:
    // Runs while the members are still alive, so the state can be asked for its stack height here.
    void TearDown() override { EXPECT_EQ(lua_gettop(lua.state()), 0); }

    support::LuaHost lua;
    support::LogCapture log;
};

TEST_F(Luax, ConvertsOnlyValuesOfTheRightType) {
    luax::Table const table =
        lua.evaluate("{ n = 1.5, s = ('x'):rep(70), v = { 3, 4 }, b = true, 'first' }").toTable();
    EXPECT_EQ(table.get("n").toFloat(), 1.5f);
    // The script makes 70 characters but 63 come back: longer text is cut, not refused.
    EXPECT_EQ(table.get("s").toString().data(), std::string(63, 'x'));
    EXPECT_EQ(table.get("v").toVector2(), math::Vector2(3, 4));
    EXPECT_STREQ(table.get(1).toString().data(), "first");
    EXPECT_TRUE(table.get("b").toBool());
    // No conversion between types takes place: 1.5 is not true, and a missing key gives an empty
    // object. These mismatches stay silent, as the empty log below confirms.
    EXPECT_FALSE(table.get("n").toBool() || table.get("n").toTable() || table.get("none"));
    EXPECT_STREQ(table.get("n").toString().data(), "");
    EXPECT_EQ(table.get("n").toUserObject(), nullptr);
    Object const wrapped = lua.evaluate("luax.Object(5)");
    EXPECT_EQ(static_cast<Object const*>(wrapped.toUserObject())->toFloat(), 5);
    EXPECT_THAT(log.lines(), ElementsAre());

    // Passing true asks for the mismatch to be logged. The result is still the zero value, and the
    // message names the key the object was read from.
    EXPECT_EQ(table.get("b").toFloat(true), 0);
    EXPECT_THAT(
        log.texts(),
        ElementsAre("Wrong value type: number(required) != boolean(current). Possible object name: `b`"));
}

TEST_F(Luax, AValueLivesExactlyAsLongAsItsLastCopy) {
    // A table with weak values does not keep its entry alive, so `weak[1]` shows whether native
    // code still holds the table.
    ASSERT_TRUE(lua.run(
        "weak = setmetatable({}, { __mode = 'v' }) function fresh() local t = {} weak[1] = t return t end"));
    Object original = lua.evaluate("fresh()");
    Object copy = original;
    // Self-assignment must not release the reference it is about to take over.
    copy = *&copy;
    original.reset();
    EXPECT_TRUE(lua.run("collectgarbage() assert(weak[1])"));
    // Assigning a new value lets go of the last reference, so the next full collection may clear
    // the weak entry.
    copy = Object(1);
    EXPECT_TRUE(lua.run("collectgarbage() assert(not weak[1])"));
}

TEST_F(Luax, ValuesOfAClosedStateAreEmptyInTheNext) {
    static int closings;
    // Adds one if the global `class` can still be read, which shows that the event is sent while
    // the state is usable. The listener captures nothing and the counter is static, so a later
    // call would not touch a dead local.
    lua::system::stateClosingEvent().connect(
        [] { closings += InteropManager::getGlobal("class").isValid(); });
    std::vector<Object> old(50, Object("old"));
    lua.restart();
    std::vector<Object> const fresh(50, Object("new"));

    EXPECT_EQ(closings, 1);
    // Copying a stale object must also give an empty one, not a value that sits under the same
    // reference in the new state.
    EXPECT_FALSE(old[0] || Object(old[0]));
    // Dropping stale objects must not free references in the new state. If it did, the objects
    // made next could take over those slots and `fresh` would read "later".
    old.clear();
    std::vector<Object> const later(50, Object("later"));
    for (Object const& value : fresh) {
        EXPECT_STREQ(value.toString().data(), "new");
    }
}

TEST_F(Luax, CallsGiveTheResultOrLogTheFailure) {
    ASSERT_TRUE(lua.run(R"(
        Base = class() function Base:add(a, b) return self.start + a + (b or 0) end function Base:fail() error('m', 0) end
        instance = class(Base)() instance.start = 10
        hostile = setmetatable({}, { __index = function() error('no reading', 0) end })
    )"));
    luax::Table const instance = InteropManager::getGlobal("instance").toTable();
    // The empty Object arrives as nil, so `b or 0` gives 0 and the sum is 10 + 1 + 0 = 11.
    EXPECT_EQ(instance.callMethod("add", 1, Object()).toFloat(), 11);
    EXPECT_STREQ(lua.evaluate("string.rep").toFunction().call("ab", 2u).toString().data(), "abab");
    EXPECT_THAT(log.lines(), ElementsAre());

    // Level 0 keeps Lua from adding a position, so the message is just "boom". In the expected
    // line, `call.2` matches the two arguments and the second 2 is Lua's code for a runtime error.
    EXPECT_FALSE(lua.evaluate("error").toFunction().call("boom", 0));
    EXPECT_FALSE(luax::Function(Object(1)).call());
    EXPECT_FALSE(instance.callMethod("fail"));
    EXPECT_FALSE(instance.callMethod("absent"));
    // Even a plain read can run script code through `__index`, so its error must be caught and
    // logged too.
    EXPECT_FALSE(InteropManager::getGlobal("hostile").toTable().get("key"));
    for (char const* line :
         {"call.2 failed: 2: boom", "stack traceback", "call.0 failed: object is not a function",
          "callMethod(fail) failed: 2: m", "callMethod(absent) failed", "no reading"}) {
        EXPECT_TRUE(log.contains(line)) << line << "\n" << log.text();
    }
}

TEST_F(Luax, WalksTablesAndUnwrapsThem) {
    std::vector<std::pair<int, bool>> pairs;
    for (luax::TableIterator pair(lua.evaluate("luax.Table{ true, false, [false] = true }:asLuaTable()"));
         !pair.isEnd(); pair.next()) {
        pairs.emplace_back(pair.keyAsInt(), pair.value().toBool());
    }
    // The key `false` has no integer form and comes back as 0.
    EXPECT_THAT(pairs, ElementsAre(std::pair(1, true), std::pair(2, false), std::pair(0, true)));
    EXPECT_TRUE(luax::TableIterator(Object(3)).isEnd());
}

// The base is constructed first, then the Cached fields, then the constructor body, so
// endReading() runs when the fields already exist.
struct Tuning : luax::MacroCachedTable<Tuning> {
    Tuning(Object const& table, bool logMismatch) : MacroCachedTable(table, logMismatch) { endReading(); }

    luax::Cached<float> speed{"speed"};
    luax::Cached<Object::Text> label{"label"};
};

TEST_F(Luax, CachedTablesKeepTheirValuesUntilReloaded) {
    ASSERT_TRUE(lua.run("tuning = { speed = 2, label = 'a' }"));
    Tuning first(InteropManager::getGlobal("tuning"), true);
    // Built on an empty object with logging off, so its fields hold zero values and add nothing to
    // the log.
    Tuning second(Object(), false);
    ASSERT_TRUE(lua.run("tuning.speed, tuning.label = 3, nil"));
    EXPECT_EQ(first.speed.value, 2);
    EXPECT_THAT(log.lines(), ElementsAre());

    // Reloading takes no arguments, yet it must reach the live instances. The first then sees 3,
    // and reports the `label` that the script has set to nil.
    InteropManager::reloadCachedTables();
    EXPECT_EQ(first.speed.value, 3);
    EXPECT_EQ(second.speed.value, 0);
    EXPECT_EQ(log.count("`label`"), 1u) << log.text();
}

} // namespace
