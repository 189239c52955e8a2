#pragma once

#include "lua/bind/Handle.h"

#include <cstdint>

namespace lua::bind {

/// The values of one call. Declared arguments are counted from the top of the stack, so that a function works
/// with a dot as well as with a colon; self is at the bottom. A position that the call does not reach is
/// absent.
///
/// A reader that meets an unusable value marks the call as refused. No reader allocates or raises an error.
class Arguments {
public:
    /// The position of self. The declared arguments are numbered from 0.
    static constexpr int self = -1;

    /// Where a number that stands for a text is spelled out.
    struct NumberText {
        char characters[LUAI_MAXNUMBER2STR];
    };

    Arguments(lua_State* state, int count, bool isMethod, bool nilAllowed = false)
        : _state(state),
          _top(lua_gettop(state)),
          _count(count),
          _isMethod(isMethod),
          _nilAllowed(nilAllowed) {}

    lua_State* state() const { return _state; }
    bool nilAllowed() const { return _nilAllowed; }

    bool isRefused() const { return _isRefused; }
    void refuse() { _isRefused = true; }

    /// An absolute stack index; above the top for an absent value.
    int indexOf(int position) const {
        if (position == self) {
            return 1;
        }
        int const index = _top - _count + 1 + position;
        return index >= 1 ? index : _top + 1;
    }

    bool boolean(int position) const { return lua_toboolean(_state, indexOf(position)); }
    float number(int position) const { return lua_tonumber(_state, indexOf(position)); }
    /// These truncate and saturate.
    int32_t integer(int position) const;
    uint32_t unsignedInteger(int position) const;

    /// A string, or a number as its text. Anything else is null, and refused unless nil is allowed.
    char const* text(int position, NumberText& scratch, size_t* length = nullptr);

    /// The object of a live handle of `type` or of a class derived from it. Nothing but nil gives null
    /// without refusing the call, and that only when `mayBeNil`.
    void* object(int position, ClassInfo const& type, bool mayBeNil);

private:
    /// Whether the script left the argument out, so that the colon's operand has taken its place.
    bool _isColonOperand(int position) const;

    lua_State* _state;
    int _top;
    int _count;
    bool _isMethod;
    bool _nilAllowed;
    bool _isRefused = false;
};

} // namespace lua::bind
