#pragma once

#include "cstl/BidirectionalList.h"

namespace dmenu {

class DebugMenuItem;

/// Decides what the items of a menu do. It outlives the items that know it, and while it hears from one it
/// leaves that item and the menus around it alive.
class DebugMenuHandler {
public:
    virtual ~DebugMenuHandler() = default;

    virtual void onCommand(char const* /*text*/) {}
    virtual void onItemFocused(DebugMenuItem* /*item*/) {}
    virtual void onItemActivated(DebugMenuItem* /*item*/) {}
};

/// The handlers of one item, which hear from it in the order of their adding.
class DebugMenuEventSource {
public:
    /// Ignores null.
    void addHandler(DebugMenuHandler* handler) {
        if (handler) {
            _handlers.push_back(handler);
        }
    }

protected:
    void sendFocused(DebugMenuItem* item) const {
        for (DebugMenuHandler* const handler : _handlers) {
            handler->onItemFocused(item);
        }
    }

    /// All hear of the item before any hears its command.
    void sendActivated(DebugMenuItem* item, char const* command) const {
        for (DebugMenuHandler* const handler : _handlers) {
            handler->onItemActivated(item);
        }
        sendCommand(command);
    }

    void sendCommand(char const* command) const {
        for (DebugMenuHandler* const handler : _handlers) {
            handler->onCommand(command);
        }
    }

private:
    cstl::BidirectionalList<DebugMenuHandler*> _handlers;
};

} // namespace dmenu
