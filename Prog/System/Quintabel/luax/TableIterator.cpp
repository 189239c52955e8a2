/*
 * Steps through a table by giving `lua_next` the previous key, held as an `Object`. The empty key
 * has two roles: it begins the walk, and afterwards it marks the end.
 */
#include "luax/TableIterator.h"

#include "cstl/Saturate.h"
#include "luax/StackGuard.h"

#include <lua.hpp>

namespace luax {

TableIterator::TableIterator(Object const& table) : _table(table.toTable()) {
    if (_table) {
        _advance();
    }
}

void TableIterator::next() {
    // Without this check, a step past the end would start again at the first pair.
    if (!isEnd()) {
        _advance();
    }
}

int TableIterator::keyAsInt() const {
    return cstl::saturate<int>(_key.toFloat());
}

void TableIterator::_advance() {
    StackGuard const guard;
    lua_State* const state = guard.state();
    _table.pushTo(state);
    _key.pushTo(state);
    bool const hasPair = lua_next(state, -2);
    _key = hasPair ? Object(state, -2) : Object();
    _value = hasPair ? Object(state, -1) : Object();
}

} // namespace luax
