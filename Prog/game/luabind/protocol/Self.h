#pragma once

#include "game/luabind/protocol/Schema.h"
#include "lua/bind/Scope.h"
#include "lua/bind/Thunk.h"

// All classes share one native function for each kind of method. Its closure carries the table of its class
// or field.
namespace luabind::protocol {

template <class Table>
Table const& tableOfCall(lua_State* state) {
    return *static_cast<Table const*>(lua_touserdata(state, lua_upvalueindex(1)));
}

inline MessageClass const& classOf(MessageClass const& type) {
    return type;
}

inline MessageClass const& classOf(Field const& field) {
    return *field.owner;
}

/// The first parameter of a method: a live message of the method's own class.
template <class Table>
struct Self {
    static Self readFrom(lua::bind::Arguments& arguments, int position) {
        Table const& table = tableOfCall<Table>(arguments.state());
        return {table, arguments.object(position, *classOf(table).info, false)};
    }

    /// Whether this is the default instance, which every unset field of its type shares.
    bool isReadOnly() const { return message == classOf(table).defaultInstance(); }

    Table const& table;
    void* message;
};

/// The same for a method that changes the message.
template <class Table>
struct WritableSelf : Self<Table> {
    static WritableSelf readFrom(lua::bind::Arguments& arguments, int position) {
        WritableSelf const self{Self<Table>::readFrom(arguments, position)};
        if (self.isReadOnly()) {
            arguments.refuse();
        }
        return self;
    }
};

template <auto Method, lua::bind::Options options = lua::bind::NoOptions, class Table>
void addMethod(lua::bind::ClassScope& scope, std::string_view name, Table const& table) {
    scope.addClosure(name, lua::bind::detail::methodThunk<void, Method, options>(), &table);
}

} // namespace luabind::protocol
