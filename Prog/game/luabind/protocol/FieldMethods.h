#pragma once

#include "game/luabind/protocol/Schema.h"
#include "lua/bind/Scope.h"

namespace luabind::protocol {

/// Gives the class the accessors that the field's kind has.
void addFieldMethods(lua::bind::ClassScope& scope, Field const& field);

} // namespace luabind::protocol
