#pragma once

#include <sstream>
#include <string>
#include <vector>

namespace whole {

/// The warnings and errors in the game's output, but for the two of every first start: the network can't list
/// this platform's addresses, and there is no best score yet.
inline std::vector<std::string> complaintsIn(std::string const& output) {
    std::vector<std::string> complaints;
    std::istringstream lines(output);
    for (std::string line; std::getline(lines, line);) {
        auto const has = [&](char const* text) { return line.find(text) != line.npos; };
        if ((has("#: ") || has("resources leak")) && !has("GetIPAddresses") && !has("best_score")) {
            complaints.push_back(line);
        }
    }
    return complaints;
}

} // namespace whole
