#pragma once

#include "luax/Table.h"

namespace luax {

/// Walks a table in the order of Lua's `next`, keeping nothing on the stack between steps. As in Lua, the
/// table must not gain keys meanwhile. A value that is no table has no pairs.
///
///     for (luax::TableIterator pair(table); !pair.isEnd(); pair.next()) { ... }
class TableIterator {
public:
    explicit TableIterator(Object const& table);

    bool isEnd() const { return !_key; }
    void next();

    Object const& key() const { return _key; }
    Object const& value() const { return _value; }

    /// 0 for a key that is no number.
    int keyAsInt() const;

private:
    void _advance();

    Table _table;
    Object _key;
    Object _value;
};

} // namespace luax
