/*
 * Registers native helpers as Lua globals: bit operations on signed integers, tests and ownership
 * changes for object handles, a colour packer and a sum. The pointer helpers share `toVoidPtr`,
 * which reduces handles, tables and light userdata to one address, so scripts can test different
 * kinds of value for null in the same way.
 */
#include "lua/system/HostFunctions.h"

#include "lua/bind/Namespace.h"

#include <algorithm>

namespace lua::system {
namespace {

using bind::AnyValue;
using bind::Handle;

/// Null for a dead handle, and for a value that stands for no object.
void const* toVoidPtr(AnyValue value) {
    if (Handle const* const handle = bind::toHandle(value.state, value.index)) {
        return handle->object();
    }
    // Other types, such as numbers, strings and functions, give null even where Lua could name an
    // address.
    bool const hasAddress =
        lua_istable(value.state, value.index) || lua_islightuserdata(value.state, value.index);
    return hasAddress ? lua_topointer(value.state, value.index) : nullptr;
}

bool isLocalPtr(AnyValue value) {
    Handle const* const handle = bind::toHandle(value.state, value.index);
    return handle && handle->owned;
}

std::optional<AnyValue> makeLocalPtr(AnyValue value) {
    if (!bind::toHandle(value.state, value.index)) {
        return std::nullopt;
    }
    bind::setOwned(value.state, value.index, true);
    return value;
}

// The old ownership is read first, since `setOwned` overwrites the flag that the result reports.
bool dropLocalPtr(AnyValue value) {
    bool const wasOwned = isLocalPtr(value);
    bind::setOwned(value.state, value.index, false);
    return wasOwned;
}

/// Packs four channels of 0 to 255 as 0xAARRGGBB.
uint32_t color(int red, int green, int blue, int alpha) {
    // Clamping keeps a channel out of its neighbours' bits, and the unsigned type lets alpha reach
    // the top bit. Red 300, green 128, blue 0 and alpha 255 give 0xFFFF8000.
    auto const channel = [](int value) { return static_cast<uint32_t>(std::clamp(value, 0, 255)); };
    return channel(alpha) << 24 | channel(red) << 16 | channel(green) << 8 | channel(blue);
}

float sum(lua_State* state) {
    float total = 0;
    // The arguments are the whole stack. One that is no number and no numeric string adds 0, and a
    // call without arguments gives 0.
    for (int index = 1; index <= lua_gettop(state); ++index) {
        total += lua_tonumber(state, index);
    }
    return total;
}

} // namespace

void registerHostFunctions(lua_State* state) {
    // Signed, so that the complement of a small mask is a small number, which a float holds exactly.
    bind::Namespace(state, "bitops")
        .function("OR", [](int a, int b) { return a | b; })
        .function("AND", [](int a, int b) { return a & b; })
        .function("NOT", [](int a) { return ~a; })
        .function("XOR", [](int a, int b) { return a ^ b; });

    bind::Namespace(state)
        .function<&toVoidPtr>("toVoidPtr")
        .function("isVoidPtrNull", [](AnyValue value) { return !toVoidPtr(value); })
        .function<&makeLocalPtr>("makeLocalPtr")
        .function<&isLocalPtr>("isLocalPtr")
        .function<&dropLocalPtr>("tolua_dropLocalPtr")
        .function<&color>("color")
        .function<&sum>("sum");

    // Unlike nil, a null light userdata counts as true in a Lua condition, so scripts have to
    // compare it or use `isVoidPtrNull`.
    lua_pushlightuserdata(state, nullptr);
    lua_setglobal(state, "nullptr");
}

} // namespace lua::system
