/*
 * Turns a path into one of the machine's and opens a file stream on it. `openFile` resolves first
 * and builds the stream only when that succeeds, so a refused path never gets as far as opening a
 * file.
 */
#include "fs/stream/Stream.h"

#include "fs/stream/CrtFileStream.h"
#include "ovs/Application.h"
#include "ovs/Path.h"
#include "str/CString.h"

#include <climits>
#include <memory>

namespace fs::stream {
namespace {

constexpr std::string_view applicationPrefix = "APP:";
constexpr std::string_view hostPrefix = "HOST:";

} // namespace

bool resolvePath(char const* path, char* out, size_t outSize) {
    if (!path || std::string_view(path).starts_with(hostPrefix)) {
        return false;
    }
    char combined[ovsMaxPath];
    if (std::string_view(path).starts_with(applicationPrefix)) {
        char const* const folder = ovs::AppBase ? ovs::AppBase->getDataDirectory() : nullptr;
        // The prefix is cut off before combining, so "APP:data/a.txt" joins the folder with
        // "data/a.txt". Without an application or a folder, the path becomes relative to the
        // current directory.
        if (!ovsPathCombine(combined, folder ? folder : ".", path + applicationPrefix.size())) {
            return false;
        }
        // With no separator to copy, combining falls back on '\', which is none to this machine.
        ovsPathSetSeparators(combined, '/');
        path = combined;
    }
    return str::snprintf(out, outSize, "%s", path) >= 0;
}

Stream* openFile(char const* path, int mode) {
    char resolved[PATH_MAX];
    if (!resolvePath(path, resolved, sizeof(resolved))) {
        return nullptr;
    }
    auto stream = std::make_unique<CrtFileStream>(resolved, mode);
    // A stream that did not open is deleted here by its unique_ptr.
    return stream->isOpen() ? stream.release() : nullptr;
}

} // namespace fs::stream
