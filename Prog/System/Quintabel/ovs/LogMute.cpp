/*
 * Spots repeated log lines by their hashes, kept in a ring of eight entries.
 */
#include "ovs/LogMute.h"

#include <algorithm>
#include <functional>

namespace ovs {

bool LogRounds::_isRepeated(std::string_view text) {
    size_t const hash = std::hash<std::string_view>()(text);
    auto line = std::ranges::find(_lines, hash, &Line::hash);
    if (line == _lines.end()) {
        line = _lines.begin() + std::exchange(_oldest, (_oldest + 1) % _lines.size());
        *line = {hash, 0};
    }
    // A line last seen in round 4 is a repeat in round 5 (5 >= 5) but not in round 6. A new entry
    // has round 0, and rounds start at 2.
    return std::exchange(line->round, _round) + 1 >= _round;
}

} // namespace ovs
