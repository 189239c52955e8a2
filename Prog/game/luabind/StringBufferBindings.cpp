/*
 * Gives Lua the global class StringBuffer, whose data property can be read and redirected, and the
 * global function asLengthString, which makes a string from an address and a length. Each has its
 * own registration step.
 */
#include "cstl/ByteReader.h"
#include "game/luabind/StringBuffer.h"
#include "lua/bind/Namespace.h"

using namespace lua::bind;

namespace {

/// Unlike other functions it counts its arguments from the first.
std::string_view asLengthString(lua_State* state) {
    int const length = Arguments(state, lua_gettop(state), false).integer(1);
    // The length alone ends the string, so zero bytes inside it are kept, unlike in
    // StringBuffer::asString.
    return cstl::asText(Memory::at(state, 1).readable(length));
}

} // namespace

void registerStringBufferBindings(lua_State* state) {
    Namespace(state)
        .beginClass<StringBuffer>("StringBuffer")
        .constructor<int>()
        .method<&StringBuffer::initPtr>("initPtr")
        .method<&StringBuffer::initStr>("initStr")
        .method<&StringBuffer::asString>("asString")
        .method<&StringBuffer::offsetPtr>("offsetPtr")
        .method<&StringBuffer::swapByDWord>("swapByDWord")
        .property<&StringBuffer::data, &StringBuffer::setData>("data");
}

void registerLengthStringBindings(lua_State* state) {
    Namespace(state).function<&asLengthString>("asLengthString");
}
