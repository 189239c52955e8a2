/*
 * Joins path text into fixed buffers and examines it, without allocating memory or touching a
 * file.
 */
#include "fs/async/Path.h"

#include <algorithm>

namespace fs::async {

bool joinPath(PathBuffer& out, std::string_view head, std::string_view tail) {
    // Equality is refused too, because the terminator needs a byte: 259 characters fit, 260 do
    // not.
    if (head.size() + tail.size() >= pathCapacity) {
        out[0] = '\0';
        return false;
    }
    char* end = std::copy(head.begin(), head.end(), out);
    *std::copy(tail.begin(), tail.end(), end) = '\0';
    return true;
}

char const* skipLeadingSeparator(char const* path) {
    return *path == '/' || *path == '\\' ? path + 1 : path;
}

bool climbsAboveRoot(std::string_view path) {
    int depth = 0;
    for (size_t start = 0; start < path.size();) {
        size_t const end = std::min(path.find('/', start), path.size());
        std::string_view const component = path.substr(start, end - start);
        if (component == "..") {
            // Tested at each step, since a later name cannot make up for leaving the root: "../a"
            // reaches -1 and is reported, while "a/../b" goes 1, 0, 1 and is not.
            if (--depth < 0) {
                return true;
            }
        } else if (!component.empty() && component != ".") {
            ++depth;
        }
        start = end + 1;
    }
    return false;
}

} // namespace fs::async
