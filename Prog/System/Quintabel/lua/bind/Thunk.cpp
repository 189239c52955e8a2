/*
 * Links the handle that a bound call returned to the one at index 1; it must run before
 * callAndPush pushes outputs above that result.
 */
#include "lua/bind/Thunk.h"

namespace lua::bind::detail {

void tieResultToSelf(lua_State* state, Options options) {
    Handle const* const self = toHandle(state, 1);
    Handle* const result = toHandle(state, -1);
    if (!self || !result) {
        return;
    }
    if (options & DiesWithSelf) {
        // If self's object is already gone, null is passed to the watch.
        result->link.watch(self->object() ? result->object() : nullptr, self->link.owner());
    }
    if (options & KeepsSelfAlive) {
        keepAlive(state, 1, lua_gettop(state));
    }
}

} // namespace lua::bind::detail
