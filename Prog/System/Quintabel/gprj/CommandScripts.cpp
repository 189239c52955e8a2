/*
 * Cuts a script into lines and hands each to the command dispatcher, which can lead straight back
 * here: an `Include` line is dispatched like any other and calls `run` again from inside the outer
 * script. The list of running paths and the count of scripts keep that recursion finite. A failed
 * include is reported at its line in the including script, whose later lines still run.
 */
#include "gprj/CommandScripts.h"

#include "cstl/ByteReader.h"
#include "fs/async/FileHandle.h"
#include "gprj/LogChannel.h"
#include "ovs/Log.h"
#include "ovs/TokenList.h"
#include "str/CString.h"

#include <algorithm>

namespace gprj {
namespace {

/// Real ones run a handful. It bounds both how deep includes lead and how many there are.
constexpr size_t maxScripts = 1000;

constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
// The carriage return is among them so that a file with CRLF line ends leaves none on the last
// argument.
constexpr char const* blanks = " \t\r";

void runLine(std::string_view line, char const* path, int lineNumber) {
    size_t const start = line.find_first_not_of(blanks);
    if (start == line.npos || line[start] == '#') {
        return;
    }
    // For "  Set a 1 \r" the start is 2 and the last character that isn't blank is at 8, so 7
    // characters remain.
    std::string const command(line.substr(start, line.find_last_not_of(blanks) + 1 - start));
    gmp::CommandResult const result = gmp::dispatchCommand(command.c_str());
    if (result != gmp::CMD_DONE) {
        // Only the command word is shown, because an argument may be a key or a password.
        OVS_LOG_WARNING(logChannel) << path << '(' << lineNumber << "): "
                                    << (result == gmp::CMD_FAILED ? "command failed: " : "unknown command: ")
                                    << command.substr(0, command.find_first_of(blanks));
    }
}

void runText(std::string_view text, char const* path) {
    if (text.starts_with(byteOrderMark)) {
        text.remove_prefix(byteOrderMark.size());
    }
    for (int lineNumber = 1; !text.empty(); ++lineNumber) {
        std::string_view const line = text.substr(0, text.find('\n'));
        runLine(line, path, lineNumber);
        // The last line may lack its newline, and removing more than is left would be undefined.
        text.remove_prefix(std::min(line.size() + 1, text.size()));
    }
}

} // namespace

bool CommandScripts::run(char const* path) {
    if (std::ranges::find(_running, std::string_view(path)) != _running.end()) {
        OVS_LOG_ERROR(logChannel) << "command script includes itself: " << path;
        return false;
    }
    // The count isn't lowered when an include ends, so a long flat list of includes is bounded as
    // well as a deep one: the 1001st script is refused.
    _runCount = _running.empty() ? 1 : _runCount + 1;
    if (_runCount > maxScripts) {
        OVS_LOG_ERROR(logChannel) << "too many command scripts, not run: " << path;
        return false;
    }
    auto const bytes = fs::async::readWholeFile(path);
    if (!bytes) {
        OVS_LOG_ERROR(logChannel) << "cannot read command script " << path;
        return false;
    }
    // Only the pointer is kept, so the path must stay valid until the script has ended.
    _running.push_back(path);
    runText(cstl::asText(*bytes), path);
    _running.pop_back();
    return true;
}

gmp::CommandResult CommandScripts::processCommand(char const* commandWord, ovs::TOKEN_LIST& tokens) {
    if (!str::equalsI(commandWord, "Include")) {
        return gmp::CMD_NOT_MINE;
    }
    return gmp::commandResult(tokens.getCount() == 2 && run(tokens.getToken(1)));
}

} // namespace gprj
