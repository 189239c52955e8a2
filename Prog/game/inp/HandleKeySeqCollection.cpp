/*
 * A fixed table maps names to handlers, and the KeySeq command looks up its argument there. An
 * entry with a null handler is free.
 */
#include "game/inp/HandleKeySeqCollection.h"

#include "game/inp/HandleKeySeq.h"
#include "ovs/TokenList.h"
#include "str/CString.h"

#include <algorithm>
#include <cstring>

namespace inp {

bool HandleKeySeqCollection::add(HandleKeySeq& handler, char const* name) {
    auto const free = std::ranges::find(_entries, nullptr, &Entry::handler);
    // Refuses a null name, one that is too long and any name once the table is full. Duplicates
    // are accepted, but invoke runs only the first match in table order.
    if (!name || std::strlen(name) > maxNameLength || free == _entries.end()) {
        return false;
    }
    free->handler = &handler;
    str::copy(free->name, name);
    return true;
}

void HandleKeySeqCollection::remove(HandleKeySeq const& handler) {
    for (Entry& entry : _entries) {
        if (entry.handler == &handler) {
            // The loop goes on after a match, as a handler may hold several names.
            entry.handler = nullptr;
        }
    }
}

bool HandleKeySeqCollection::invoke(char const* name) {
    for (Entry const& entry : _entries) {
        if (entry.handler && str::equalsI(entry.name, name)) {
            entry.handler->handle(entry.name);
            return true;
        }
    }
    return false;
}

gmp::CommandResult HandleKeySeqCollection::processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) {
    if (!str::equalsI(commandWord, "KeySeq")) {
        return gmp::CMD_NOT_MINE;
    }
    // Exactly one argument is needed: "KeySeq jump" has two tokens, and token 1 is the name.
    return gmp::commandResult(tokens.getCount() == 2 && invoke(tokens.getToken(1)));
}

} // namespace inp
