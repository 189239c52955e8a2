/*
 * Gives Lua helpers for zero-terminated char16_t text. All four accept nil, and lengths and
 * positions count char16_t units.
 */
#include "lua/bind/Namespace.h"

#include <string_view>

using namespace lua::bind;

namespace {

std::u16string_view viewOf(char16_t const* text) {
    return text ? text : u"";
}

unsigned getLength(char16_t const* text) {
    return static_cast<unsigned>(viewOf(text).size());
}

/// The terminator counts too.
unsigned getBytesNum(char16_t const* text) {
    // "abc" gives (3 + 1) * 2 = 8, and nil gives 2 like an empty text.
    return (getLength(text) + 1) * unsigned{sizeof(char16_t)};
}

/// nil equals only nil.
bool compare(char16_t const* left, char16_t const* right) {
    return left && right ? viewOf(left) == viewOf(right) : left == right;
}

int find(char16_t const* haystack, char16_t const* needle) {
    // An empty haystack gives -1 even for an empty needle, which is otherwise found at 0. Looking
    // for "cd" in "abcd" gives 2.
    if (viewOf(haystack).empty() || !needle) {
        return -1;
    }
    size_t const position = viewOf(haystack).find(needle);
    return position == std::u16string_view::npos ? -1 : static_cast<int>(position);
}

} // namespace

void registerStrLuaBindings(lua_State* state) {
    Namespace(state, "str")
        .function<&getLength, NilAllowed>("getLengthWLua")
        .function<&getBytesNum, NilAllowed>("getBytesNum")
        .function<&compare, NilAllowed>("compareW")
        .function<&find, NilAllowed>("findW");
}
