/*
 * Handles two kernel commands: `NetCfg` stores a network name and the key read from a file, while
 * `WpaKey` only has its token count checked.
 */
#include "con/game/System.h"

#include "fs/FileStream.h"
#include "fs/System.h"
#include "ovs/TokenList.h"
#include "str/CString.h"

namespace con::game {
namespace {

constexpr int commandPriority = 500;

} // namespace

System::System() : HDL_CMD_MANAGER(commandPriority) {}

gmp::CommandResult System::processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) {
    if (str::equalsI(commandWord, "NetCfg")) {
        // The command word is counted too, so the two operands make 3 tokens.
        return gmp::commandResult(tokens.getCount() == 3 &&
                                  _configure(tokens.getToken(1), tokens.getToken(2)));
    }
    if (str::equalsI(commandWord, "WpaKey")) {
        return gmp::commandResult(tokens.getCount() == 2);
    }
    return gmp::CMD_NOT_MINE;
}

bool System::_configure(char const* name, char const* keyPath) {
    // Opened before anything is stored, so a file that can't be opened leaves the earlier name and
    // key in force.
    fs::Closing<fs::FILE_STREAM> const file(fs::System::OpenFileReadMem(keyPath));
    if (!file) {
        return false;
    }
    str::copy(_networkName, name);
    _networkKey[0] = '\0';
    file->ReadString(_networkKey, sizeof(_networkKey), '\0');
    return true;
}

} // namespace con::game
