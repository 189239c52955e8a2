#pragma once

#include "cstl/HashMap.h"
#include "luax/Function.h"

namespace luax {

/// The functions that scripts have registered for named events, one for each name. A name counts by its first
/// 63 characters, and a null one is empty. The table empties when the Lua state closes. UI thread only.
class ListenerTable {
public:
    /// Warnings go to `logChannel`, which must outlive the table.
    explicit ListenerTable(char const* logChannel);
    ListenerTable(ListenerTable const&) = delete;
    ListenerTable& operator=(ListenerTable const&) = delete;
    ~ListenerTable();

    /// Replaces an earlier listener, with a warning.
    void registerListener(char const* name, Function const& listener);
    /// Warns when there is none.
    void unregisterListener(char const* name);

    /// Calls the event's listener, if it has one, with anything that an `Object` can be made from. The
    /// listener may change or destroy the table.
    template <class... Args>
    void raise(char const* name, Args const&... arguments) const {
        if (auto const found = _listeners.find(name); found != _listeners.end()) {
            found->second.call(arguments...);
        }
    }

private:
    void _clear() { _listeners.clear(); }

    char const* _logChannel;
    cstl::HashMap<cstl::StrKey, Function> _listeners;
};

} // namespace luax
