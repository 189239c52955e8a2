/*
 * Routes the `Map` command, and direct calls of `MapCommand::load`, to whichever loader
 * `pLoaderAddress` points at.
 */
#include "gprj/Loader.h"

#include "cstl/WeakHandle.h"
#include "gprj/LogChannel.h"
#include "ovs/Log.h"
#include "ovs/TokenList.h"
#include "str/CString.h"

namespace gprj {

LOADER* pLoaderAddress = nullptr;

LOADER::~LOADER() {
    // Another loader may have taken the place since, and its pointer must survive this one's
    // death.
    if (pLoaderAddress == this) {
        pLoaderAddress = nullptr;
    }
    cstl::notifyDestroyed(this);
}

bool MapCommand::load(char const* name, char const* parameters) {
    if (!pLoaderAddress) {
        OVS_LOG_ERROR(logChannel) << "there is no scene loader for the map " << name;
        return false;
    }
    // Loaders get an empty string, not null, when no parameters are given.
    return pLoaderAddress->LoadScene(name, parameters ? parameters : "");
}

gmp::CommandResult MapCommand::processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) {
    if (!str::equalsI(commandWord, "Map")) {
        return gmp::CMD_NOT_MINE;
    }
    return gmp::commandResult(tokens.getCount() > 1 && load(tokens.getToken(1), tokens.getToken(2)));
}

} // namespace gprj
