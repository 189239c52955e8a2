/*
 * Checks the layer that exposes C++ functions, classes and variables to Lua, mostly by evaluating
 * Lua conditions against one set of test bindings. The fixture starts a host with these bindings,
 * and its teardown stops the host and then expects that no Thing is left. Thing::liveCount
 * therefore ties the tests together: whatever scripts create must be freed by a script, by the
 * collector or by closing the state. Further tests starve the allocator, destroy objects from
 * native code and measure allocations per call.
 */
#include "lua/bind/Memory.h"
#include "lua/bind/Namespace.h"
#include "luax/Function.h"
#include "tests/support/lua_host/LuaHost.h"
#include "tests/support/memory/AllocationCounter.h"

#include <memory>
#include <string>

namespace {

using namespace lua::bind;

struct Named {
    // createPlain hands out a Thing as a Named pointer, so deleting it through that pointer needs
    // a virtual destructor.
    virtual ~Named() = default;
    char const* getName() const { return name.c_str(); }
    std::string name = "named";
};

struct Weighed {
    int weight = 7;
};

struct Part {
    float size = 2;
};

/// Its `Weighed` lies at another address than the object itself.
struct Thing : Named, Weighed {
    // Raised by the constructor and lowered by the destructor. The unique_ptr member rules out
    // copies, so no Thing escapes the count.
    static inline int liveCount = 0;

    Thing(int first, char const* second) {
        weight = first;
        name = second;
        ++liveCount;
    }
    ~Thing() override { --liveCount; }

    Thing* self() { return this; }
    bool setFriend(Thing* other) {
        next = other;
        return true;
    }

    // Lies inside the Thing, whereas outer is a heap block of its own. Handles to either must die
    // with the Thing, but an address range would cover only this one.
    Part inner;
    std::unique_ptr<Part> outer = std::make_unique<Part>();
    Thing* next = nullptr;
};

// Neither defined nor registered as a class, so scripts get its pointers without a metatable.
struct Opaque;
Thing* nativeThing = nullptr;

template <class T>
T echo(T value) {
    return value;
}

// Weighed is not registered as a class and is known only as a base of Thing, which is enough for
// weigh() to accept a Thing. The functions that turn null into "null" show whether a call got
// through: without NilAllowed, a nil argument gives nil because the function is not run.
void registerTestBindings(lua_State* state) {
    Namespace space(state, "t.est");
    space.function<&echo<int>>("int")
        .function<&echo<unsigned>>("unsigned")
        .function<&echo<uint8_t>>("byte")
        .function<&echo<int16_t>>("short")
        .function<&echo<int64_t>>("long")
        .function<&echo<bool>>("bool")
        .function<&echo<char const*>>("text")
        .function("textOrNil", [](char const* text) { return text ? text : "null"; })
        .function<NilAllowed>("textOrNull", [](char const* text) { return text ? text : "null"; })
        .function("pair", [](int first, int second) { return first * 100 + second; })
        .function("halve", [](int& inOut) { return (inOut /= 2) > 0; })
        .function("wide", [] { return std::u16string(u"wide"); })
        .function("wideLength", [](char16_t const* text) { return int(std::u16string_view(text).size()); })
        .function("weigh", [](Weighed const& weighed) { return weighed.weight; })
        .function("opaque", [] { return reinterpret_cast<Opaque*>(&nativeThing); })
        .function("isOpaque", [](Opaque*) { return true; })
        .function("createPlain", [] { return toScript(static_cast<Named*>(new Thing(1, "plain"))); })
        .function("count", [] { return Thing::liveCount; })
        .function("apply", [](luax::Function const& function) { return function.call(20); })
        .function("room", [](Memory memory) { return int(memory.readable(1000).size()); })
        .constant("ANSWER", 42)
        .variable<&nativeThing>("native");
    space.beginClass<Named>("Named").method<&Named::getName>("getName");
    space.beginClass<Part>("Part").destructible().field<&Part::size>("size");
    // The three ways to return a Part differ in lifetime. copyInner gives an independent copy,
    // getOuter a handle that dies with its Thing, and holdOuter a handle that also keeps a Thing
    // owned by Lua from being collected.
    space.beginClass<Thing>("Thing")
        .base<Named>()
        .base<Weighed>()
        .constructor<int, char const*>()
        .method<&Thing::self>("self")
        .method<&Thing::setFriend, NilAllowed>("setFriend")
        .method<ReturnsCopy>("copyInner", [](Thing& self) -> Part const& { return self.inner; })
        .method<DiesWithSelf>("getOuter", [](Thing& self) { return self.outer.get(); })
        .method<DiesWithSelf | KeepsSelfAlive>("holdOuter", [](Thing& self) { return self.outer.get(); })
        .function("create", [] { return toScript(new Thing(1, "made")); })
        .destroyFunction("destroy")
        .field<&Thing::weight>("weight")
        .field<&Thing::next>("next")
        .readOnlyField<&Thing::inner>("inner");
}

class BindingLayer : public testing::Test {
protected:
    // collect() runs two cycles because Lua first calls the finaliser of a dead userdata and frees
    // its memory only in a later cycle.
    void SetUp() override {
        ASSERT_TRUE(lua.run(
            "T, Thing = t.est, t.est.Thing function collect() collectgarbage() collectgarbage() end"));
    }

    void TearDown() override {
        // Closing the state frees what scripts left behind, so the count is meaningful only
        // afterwards.
        lua.stop();
        EXPECT_EQ(Thing::liveCount, 0);
    }

    // Evaluates the conditions in order and goes on after a failure. A condition may thus depend
    // on what an earlier one changed.
    void expectAll(std::initializer_list<char const*> conditions) {
        for (char const* condition : conditions) {
            EXPECT_TRUE(lua.evaluate(condition).toBool()) << condition;
        }
    }

    support::LuaHost lua{registerTestBindings};
};

TEST_F(BindingLayer, ConvertsNumbersAndTexts) {
    // Int and unsigned saturate, while narrower types wrap: 300 - 256 = 44 and 40000 - 65536 =
    // -25536. Lua numbers are floats here, so the largest int, 2147483647, compares equal to 2^31.
    // A long of -1 comes back as its unsigned value, which rounds to 2^64.
    expectAll({"T.int(2.9) == 2",
               "T.int(-2.9) == -2",
               "T.int(3e9) == 2^31",
               "T.int(-3e9) == -2^31",
               "T.int(0/0) == 0",
               "T.int('12') == 12",
               "T.int({}) == 0",
               "T.unsigned(-1) == 0",
               "T.unsigned(3e9) == 3e9",
               "T.unsigned(1e10) == 2^32",
               "T.byte(-1) == 255",
               "T.byte(300) == 44",
               "T.short(40000) == -25536",
               "T.long(-1) == 2^64",
               "T.bool(0)",
               "T.bool() == false",
               "T.text('') == ''",
               "T.text(1234567) == '1.23457e+06'",
               "T.textOrNil(nil) == nil",
               "T.textOrNil({}) == nil",
               "T.textOrNull() == 'null'",
               "T.wideLength(T.wide()) == 4",
               "T.wideLength('wide') == nil",
               "select(2, T.halve(9)) == 4",
               "T.room(nullptr) == 0",
               "T.room('text') == 0",
               "T.room(newproxy()) == 0",
               "T.apply(luax.Object(math.sqrt)) == 20 ^ 0.5",
               "T.apply(math.sqrt) == nil"});
}

TEST_F(BindingLayer, CountsArgumentsFromTheTop) {
    // The last arguments fill the parameters, so both T.pair and T:pair work and surplus leading
    // values are ignored. A lone 2 becomes the second parameter and the first is 0, giving 0 * 100
    // + 2.
    expectAll({"T.pair(1, 2) == 102", "T:pair(1, 2) == 102", "T.pair(9, 1, 2) == 102", "T.pair(2) == 2",
               "T.pair() == 0", "Thing:new_local(3, 'a').weight == 3",
               "Thing.new_local(3, 'a').weight == 3"});
}

TEST_F(BindingLayer, DispatchesOnlyAClassesOwnMembers) {
    // Writing an unknown member to an object is dropped without an error, while the class table
    // keeps what is added to it but does not show it through objects. The weight 4.5 is stored in
    // an int as 4.
    ASSERT_TRUE(
        lua.run("thing = Thing:new_local(3, 'a') thing.other = 1 Thing.added = 1 thing.weight = 4.5"));
    expectAll({"thing.other == nil", "thing.added == nil", "Thing.added == 1", "thing.getName == nil",
               "thing[1] == nil", "thing[''] == nil", "thing.__gc == nil", "thing.weight == 4",
               "Thing.weight == nil", "thing.new_local == rawget(Thing, 'new_local')",
               "getmetatable(thing) == Thing", "getmetatable(Thing) == Thing", "thing:self() ~= thing",
               "toVoidPtr(thing:self()) == toVoidPtr(thing)", "T.ANSWER == 42",
               "rawget(T, 'ANSWER') == nil"});
}

TEST_F(BindingLayer, ChecksClassesAndAdjustsPointersToBases) {
    ASSERT_TRUE(lua.run("thing = Thing:new_local(3, 'a')"));
    // The base class getName is reached through T.Named, not through the object. An argument of
    // the wrong class makes the call give nil, or false where the function returns a bool. The
    // setFriend conditions build on each other: the refused call must leave the friend set by the
    // one before it.
    expectAll({"T.weigh(thing) == 3", "T.Named.getName(thing) == 'a'", "T.weigh(thing.inner) == nil",
               "T.weigh(Thing) == nil", "T.weigh(io.stdout) == nil", "T.weigh(toVoidPtr(thing)) == nil",
               "Thing.self(thing.inner) == nil", "getmetatable(T.opaque()) == nil", "T.isOpaque(T.opaque())",
               "T.isOpaque(thing) == false", "T.isOpaque() == false", "thing:setFriend(thing)",
               "thing:setFriend(thing.inner) == false and thing.next ~= nil",
               "thing:setFriend() and thing.next == nil", "Thing.setFriend(nil, nil) == false"});
}

TEST_F(BindingLayer, FreesEachObjectOnceAndOnlyForItsOwner) {
    // Lives through the whole script, which is why left() subtracts one from the count.
    Thing native(1, "native");
    nativeThing = &native;
    // Objects from new_local belong to Lua, so delete and destroy leave them alone. Those from new
    // or create belong to the script: the finaliser and another class's delete do nothing, and a
    // second delete is harmless. makeLocalPtr passes such an object to Lua, and tolua_dropLocalPtr
    // takes one away again; the one dropped here accounts for the 1 in the last left(). Native
    // objects are freed by none of these calls.
    EXPECT_TRUE(lua.run(R"(
        local function left(expected) collect() assert(T.count() - 1 == expected, T.count()) end
        local owned = Thing:new_local(1, 'a')
        owned:delete() Thing.destroy(owned:self()) left(1)
        owned = nil left(0)

        for _, manual in ipairs{ Thing:new(1, 'a'), Thing.create() } do
            local count = T.count()
            Thing.__gc(manual) T.Part.delete(manual) assert(T.count() == count)
            manual:delete() manual:delete() assert(T.count() == count - 1)
        end

        assert(isLocalPtr(makeLocalPtr(Thing:new(1, 'a')))) left(0)
        assert(tolua_dropLocalPtr(Thing:new_local(1, 'a'))) left(1)

        T.native:delete() Thing.destroy(T.native) makeLocalPtr(T.native) left(1)
        T.native = 5 assert(T.native)
        T.native = nil assert(T.native == nil and rawget(T, 'native') == nil)
    )"));
    EXPECT_EQ(nativeThing, nullptr);
}

TEST_F(BindingLayer, AnyHandleOfAScriptsObjectCanFreeItOrGiveItToLua) {
    // self() returns a second handle to the same object. Freeing through it must also turn the
    // first handle, made, into a null pointer.
    EXPECT_TRUE(lua.run(R"(
        for _, free in ipairs{ makeLocalPtr, Thing.delete, Thing.destroy } do
            local made = Thing.create()
            free(made:self()) collect()
            assert(T.count() == 0 and isVoidPtrNull(made))
        end
        local kept = makeLocalPtr(Thing:new(1, 'a'):self()) collect()
        assert(T.count() == 1 and tolua_dropLocalPtr(kept))
        kept = nil collect() assert(T.count() == 1)
    )"));
}

TEST_F(BindingLayer, KillsTheHandlesOfAnObjectAndOfItsParts) {
    auto native = std::make_unique<Thing>(1, "native");
    lua.setGlobal("borrowed", native.get());
    // The Things behind held and loose have no other reference when collect() runs. holdOuter
    // keeps its owner alive, so held stays readable, while loose loses its owner and becomes dead.
    ASSERT_TRUE(lua.run(R"(
        thing = Thing:new(1, 'a')
        alias, inner, outer, copy = thing:self(), thing.inner, thing:getOuter(), thing:copyInner()
        thing:delete()
        held, loose = Thing:new_local(1, 'a'):holdOuter(), Thing:new_local(1, 'a'):getOuter()
        collect()
    )"));
    // Tells the bindings to kill their handles. It comes before the object is freed, while the
    // address still belongs to it.
    cstl::notifyDestroyed(native.get());
    native.reset();
    expectAll({"alias.weight == nil", "inner.size == nil", "outer.size == nil", "copy.size == 2",
               "held.size == 2", "loose.size == nil", "borrowed:self() == nil", "isVoidPtrNull(alias)"});
    EXPECT_TRUE(lua.run("held = nil collect() assert(T.count() == 0)"));
}

TEST_F(BindingLayer, ClosingFreesWhatScriptsLeftEvenFromFinalisers) {
    // The loop leaves 2 * 1000 objects and createPlain one more, hence 2001. The proxy's finaliser
    // creates two further objects while the state is closing, and the teardown expects those to be
    // freed too.
    EXPECT_TRUE(lua.run(R"(
        for i = 1, 1000 do Thing:new(1, 'a') Thing.create() end
        makeLocalPtr(T.createPlain()) collect() -- its class has no finaliser
        proxy = newproxy(true)
        getmetatable(proxy).__gc = function() Thing:new(1, 'a') Thing:new_local(1, 'a') end
    )"));
    EXPECT_EQ(Thing::liveCount, 2001);
}

TEST_F(BindingLayer, AConstructorThatRunsOutOfMemoryLeavesNoObjectBehind) {
    // A lua_Alloc is a plain function pointer, so the lambda cannot capture and its state has to
    // be static.
    static lua_Alloc allocate;
    static int blocksLeft;
    auto const rationed = [](void* heap, void* block, size_t oldSize, size_t size) {
        // Only requests that grow a block use up the ration; freeing and shrinking go through.
        return size > oldSize && blocksLeft-- <= 0 ? nullptr : allocate(heap, block, oldSize, size);
    };
    void* heap = nullptr;
    allocate = lua_getallocf(lua.state(), &heap);
    luax::Function const construct = lua.evaluate("Thing.new").toFunction();

    int status = LUA_ERRMEM;
    // Each round allows one more allocation than the last, so every allocation in the constructor
    // call fails once before a round succeeds.
    for (int ration = 0; status == LUA_ERRMEM; ++ration) {
        luax::StackGuard const guard;
        construct.pushTo(lua.state());
        // Pushed before rationing begins, so its own allocation is not counted and cannot fail
        // outside the protected call. Being the last argument, it fills the second parameter.
        lua_pushstring(lua.state(), "name");
        blocksLeft = ration;
        lua_setallocf(lua.state(), rationed, heap);
        status = lua_pcall(lua.state(), 1, 1, 0);
        lua_setallocf(lua.state(), allocate, heap);
        // On success the new object is still on the stack, so collecting leaves it alive and the
        // count is 1.
        ASSERT_TRUE(lua.run("collect()"));
        EXPECT_EQ(Thing::liveCount, status == 0 ? 1 : 0) << "with " << ration << " blocks";
    }
}

TEST_F(BindingLayer, AConstructorGivesNilForAnObjectThatTheHeapCannotHold) {
    struct Huge {
        char bytes[32 << 20];
    };
    Namespace(lua.state()).beginClass<Huge>("Huge").constructor<>();
    expectAll({"Huge:new() == nil", "select('#', Huge:new_local()) == 1"});
}

TEST_F(BindingLayer, ForgetsScriptObjectsThatNativeCodeDestroyed) {
    // collect() returns nothing, so the expression goes on to the count, which is in kilobytes.
    // The margin of 100 for 3000 objects comes to about 34 bytes each, too little for leftovers
    // per object.
    float const before = lua.evaluate("collect() or collectgarbage('count')").toFloat();
    for (int i = 0; i < 3000; ++i) {
        auto* const thing = luax::toNative<Thing>(lua.evaluate("Thing.create()"));
        cstl::notifyDestroyed(thing);
        delete thing;
    }
    EXPECT_LT(lua.evaluate("collect() or collectgarbage('count')").toFloat(), before + 100);
}

TEST_F(BindingLayer, CallsAllocateNothing) {
    luax::Function const calls = lua.evaluate(R"(function(thing, part)
        local before = collectgarbage('count')
        for i = 1, 1000 do thing:setFriend(thing) part.size = thing.weight + T.ANSWER T.textOrNil(thing) end
        return collectgarbage('count') - before
    end)")
                                     .toFunction();
    luax::Object const thing = lua.evaluate("Thing:new_local(1, 'a')");
    luax::Object const part = lua.evaluate("Thing:new_local(1, 'a'):copyInner()");
    // A first run outside the measurement takes care of whatever is set up only once.
    calls.call(thing, part);

    support::AllocationCounter allocations;
    luax::Object const growth = calls.call(thing, part);
    EXPECT_EQ(allocations.count(), 0u) << allocations.report();
    // A result that is not a number would say nothing about growth, so its type is checked too.
    EXPECT_EQ(growth.type(), LUA_TNUMBER);
    EXPECT_EQ(growth.toFloat(), 0);
}

} // namespace
