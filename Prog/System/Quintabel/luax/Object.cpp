/*
 * Moves single values between native code and Lua's stack. The constructors push a value and let
 * `_value` take it from the top; the conversions push it again under a `StackGuard` and read it
 * there. Each typed conversion first passes `_hasType`, whose report also draws on the shared
 * `lastName` that a table read by name leaves behind.
 */
#include "luax/Object.h"

#include "lua/bind/Arguments.h"
#include "lua/system/System.h"
#include "luax/Function.h"
#include "luax/StackGuard.h"
#include "luax/Table.h"
#include "ovs/Log.h"
#include "str/CString.h"

namespace luax {
namespace {

// Shared by all objects. Reads by index leave it alone, so it may name an earlier value, and the
// report calls it only possible.
char lastName[64];

/// Without a state the reference stays empty.
template <class Push>
void assign(lua::RegistryRef& reference, Push push) {
    if (lua::system::state()) {
        StackGuard const guard;
        push(guard.state());
        reference.setFromTop(guard.state());
    }
}

/// `reader` finds the value on top of the stack.
template <class Reader>
auto read(Object const& object, Reader reader) {
    StackGuard const guard;
    object.pushTo(guard.state());
    // The reader runs before the guard cuts the stack back, so text that Lua owns has to be copied
    // inside it.
    return reader(guard.state());
}

} // namespace

void detail::setLastName(char const* name) {
    str::copy(lastName, name);
}

Object::Object(bool value) {
    assign(_value, [&](lua_State* state) { lua_pushboolean(state, value); });
}

Object::Object(float value) {
    assign(_value, [&](lua_State* state) { lua_pushnumber(state, value); });
}

Object::Object(char const* text) {
    assign(_value, [&](lua_State* state) { lua_pushstring(state, text); });
}

Object::Object(lua_State* state, int index) {
    if (!lua_isnoneornil(state, index)) {
        // `setFromTop` works on the top of the stack, so the value is copied there from `index`
        // first.
        lua_pushvalue(state, index);
        _value.setFromTop(state);
    }
}

int Object::type() const {
    return isValid() ? read(*this, [](lua_State* state) { return lua_type(state, -1); }) : LUA_TNONE;
}

bool Object::toBool(bool logMismatch) const {
    return _hasType(LUA_TBOOLEAN, logMismatch) &&
           read(*this, [](lua_State* state) { return lua_toboolean(state, -1); });
}

float Object::toFloat(bool logMismatch) const {
    // Lua's own coercion is kept out: `lua_tonumber` would turn the string "12" into 12, but the
    // type check makes it 0. `toString` likewise gives no text for a number.
    if (!_hasType(LUA_TNUMBER, logMismatch)) {
        return 0;
    }
    return read(*this, [](lua_State* state) { return lua_tonumber(state, -1); });
}

Object::Text Object::toString(bool logMismatch) const {
    Text text = {};
    if (_hasType(LUA_TSTRING, logMismatch)) {
        read(*this, [&](lua_State* state) {
            str::copyTo(text.data(), text.data() + text.size(), lua_tostring(state, -1));
        });
    }
    return text;
}

math::Vector2 Object::toVector2(bool logMismatch) const {
    Table const table = toTable(logMismatch);
    if (!table) {
        return {0, 0};
    }
    // Each element is checked by itself, so {3} gives (3, 0), and with `logMismatch` one error for
    // the absent second element.
    return {table.get(1).toFloat(logMismatch), table.get(2).toFloat(logMismatch)};
}

Table Object::toTable(bool logMismatch) const {
    return _hasType(LUA_TTABLE, logMismatch) ? Table(*this) : Table();
}

Function Object::toFunction(bool logMismatch) const {
    return _hasType(LUA_TFUNCTION, logMismatch) ? Function(*this) : Function();
}

void* Object::toUserObject(bool logMismatch) const {
    if (!_hasType(LUA_TUSERDATA, logMismatch)) {
        return nullptr;
    }
    return read(*this, [](lua_State* state) {
        lua::bind::Handle const* const handle = lua::bind::toHandle(state, -1);
        return handle ? handle->object() : nullptr;
    });
}

int Object::pushTo(lua_State* state) const {
    _value.push(state);
    return 1;
}

Object Object::readFrom(lua::bind::Arguments& arguments, int position) {
    void const* const object =
        arguments.object(position, lua::bind::classOf<Object>(), arguments.nilAllowed());
    return object ? *static_cast<Object const*>(object) : Object();
}

bool Object::_hasType(int required, bool logMismatch) const {
    // The empty object has type LUA_TNONE, which no caller requires. It therefore fails here, and
    // the conversions never reach `read`, which needs a running host.
    int const current = type();
    if (current != required && logMismatch) {
        bool const isNamed = lastName[0] != '\0';
        // `lua_typename` doesn't use its state argument, so null will do even when there is no
        // state.
        OVS_LOG_ERROR("luax::Object")
            << "Wrong value type: " << lua_typename(nullptr, required) << "(required)"
            << " != " << lua_typename(nullptr, current) << "(current)"
            << (isNamed ? ". Possible object name: `" : "") << lastName << (isNamed ? "`" : "");
    }
    return current == required;
}

} // namespace luax
