/*
 * Keeps one script function for each event name and ties them to the Lua state's life. The
 * constructor connects `_clear` to the closing event, and the destructor must disconnect it, since
 * the connection refers to this object.
 */
#include "luax/ListenerTable.h"

#include "lua/system/System.h"
#include "ovs/Log.h"

namespace luax {

ListenerTable::ListenerTable(char const* logChannel) : _logChannel(logChannel) {
    lua::system::stateClosingEvent().connect(this, &ListenerTable::_clear);
}

ListenerTable::~ListenerTable() {
    lua::system::stateClosingEvent().disconnect(this, &ListenerTable::_clear);
}

void ListenerTable::registerListener(char const* name, Function const& listener) {
    // A finaliser's listener would outlive the state, since the table has been emptied by then.
    if (lua::system::isClosing()) {
        return;
    }
    // `second` is false when the name was present; the new function has already replaced the old
    // one then.
    if (!_listeners.insert_or_assign(name, listener).second) {
        OVS_LOG_WARNING(_logChannel) << "registerListener('" << name << "'): listener is already registered!";
    }
}

void ListenerTable::unregisterListener(char const* name) {
    if (_listeners.erase(name) == 0) {
        OVS_LOG_WARNING(_logChannel) << "unregisterListener('" << name << "'): listener is not registered!";
    }
}

} // namespace luax
