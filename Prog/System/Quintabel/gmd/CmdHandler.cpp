/*
 * Carries out console commands that add or remove a render set by name.
 */
#include "gmd/CmdHandler.h"

#include "gmd/RenderSets.h"
#include "ovs/TokenList.h"
#include "str/CString.h"

namespace gmd {

gmp::CommandResult CmdHandler::processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) {
    // A foreign command word is told apart from a failure, which means an unknown action or a
    // missing name. Success says only that the request was passed on.
    if (!str::equalsI(commandWord, "gmd")) {
        return gmp::CMD_NOT_MINE;
    }
    char const* const action = tokens.getToken(1);
    char const* const name = tokens.getToken(2);
    if (name && str::equalsI(action, "addset")) {
        _sets.add(name);
    } else if (name && str::equalsI(action, "remset")) {
        _sets.remove(name);
    } else {
        return gmp::CMD_FAILED;
    }
    return gmp::CMD_DONE;
}

} // namespace gmd
