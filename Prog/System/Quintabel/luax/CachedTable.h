#pragma once

#include "cstl/SafeExclusiveBDList.h"
#include "luax/Table.h"

// Native copies of the values of a Lua table, read once so that per-frame code does not enter Lua:
//
//     struct Params : luax::MacroCachedTable<Params> {
//         Params(luax::Object const& table, bool logMismatch) : MacroCachedTable(table, logMismatch) {
//             endReading();
//         }
//
//         luax::Cached<float> speed{"speed"};
//         luax::Cached<luax::Object::Text> label{"label"};
//     };
namespace luax {

namespace detail {

/// What the members of the block under construction read from; the table is null when there is none.
inline constinit Table const* _currentTable = nullptr;
inline constinit bool _currentErrorLog = false;

} // namespace detail

/// A block that can be read again. All live ones are listed for `InteropManager::reloadCachedTables`.
/// UI thread only.
class CachedTableBase : public cstl::SafeExclusiveBDList<CachedTableBase>::Item {
public:
    CachedTableBase(CachedTableBase const&) = delete;
    CachedTableBase& operator=(CachedTableBase const&) = delete;
    virtual ~CachedTableBase() = default;

    virtual void reload() = 0;
    static void reloadAll();

protected:
    CachedTableBase();
};

/// The base of a block whose members are `Cached` values. `Block` is constructible from (Object, bool), and
/// its constructor ends with `endReading`.
template <class Block>
class MacroCachedTable : public CachedTableBase {
public:
    /// Builds the block anew in place, so pointers to it stay good.
    void reload() override {
        Object const table = _table;
        bool const logMismatch = _logMismatch;
        auto* const block = static_cast<Block*>(this);
        block->~Block();
        ::new (static_cast<void*>(block)) Block(table, logMismatch);
    }

protected:
    /// A value that is no table reads as an empty one.
    MacroCachedTable(Object const& table, bool logMismatch)
        : _table(table.toTable(logMismatch)),
          _previousTable(std::exchange(detail::_currentTable, _table ? &_table : nullptr)),
          _logMismatch(logMismatch),
          _previousErrorLog(std::exchange(detail::_currentErrorLog, logMismatch)) {}

    /// Gives the reading context back to the enclosing block, if any.
    void endReading() {
        detail::_currentTable = _previousTable;
        detail::_currentErrorLog = _previousErrorLog;
    }

private:
    Table _table;
    Table const* _previousTable;
    bool _logMismatch;
    bool _previousErrorLog;
};

/// One field of the current table, as a float, bool, math::Vector2 or Object::Text.
template <class T>
struct Cached {
    explicit Cached(char const* key)
        : raw(detail::_currentTable ? detail::_currentTable->get(key) : Object()) {
        if constexpr (std::is_same_v<T, float>) {
            value = raw.toFloat(detail::_currentErrorLog);
        } else if constexpr (std::is_same_v<T, bool>) {
            value = raw.toBool(detail::_currentErrorLog);
        } else if constexpr (std::is_same_v<T, math::Vector2>) {
            value = raw.toVector2(detail::_currentErrorLog);
        } else {
            value = raw.toString(detail::_currentErrorLog);
        }
    }

    operator T const&() const { return value; }

    Object raw;
    T value;
};

} // namespace luax
