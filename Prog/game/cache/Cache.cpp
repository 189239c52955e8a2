/*
 * Writes files below the cache folder and removes that folder as a whole. A write checks the name
 * and the length, then takes the lock, creates the folders and replaces the file. The lock spans
 * both steps, so that a clearing on another thread can't remove the folder between them.
 */
#include "game/cache/Cache.h"

#include "os/tizen/Tackle.h"
#include "ovs/Log.h"
#include "platform/io/Directory.h"
#include "platform/io/Paths.h"
#include "thread/CriticalSection.h"

#include <algorithm>

namespace cache {
namespace {

constexpr char const* logChannel = "cache";
constexpr char const* folderBelowData = "cache/0-19";

/// What the file system can read back.
constexpr size_t maxPathLength = 259;

/// One change of the folder at a time.
thread::CriticalSection folderLock;

// Gives false so that a caller can log and return in one expression.
bool fail(char const* message, std::string const& path) {
    OVS_LOG_ERROR(logChannel) << message << path;
    return false;
}

bool isInsideFolder(std::string const& name) {
    // With the added slashes ".." counts only as a whole part of the name: "../a" is refused,
    // "a..b" passes.
    return !name.empty() && ("/" + name + "/").find("/../") == std::string::npos;
}

} // namespace

std::string getCacheFolder() {
    return os::tizen::Tackle::instance()->dataPath() + folderBelowData;
}

bool writeFile(char const* name, void const* data, size_t size) {
    std::string relative = name ? name : "";
    // Comes before the check, which knows only one kind of slash. A null name counts as empty and
    // is refused.
    std::ranges::replace(relative, '\\', '/');
    if (!isInsideFolder(relative)) {
        return fail("Refused the file name ", relative);
    }
    std::string const path = getCacheFolder() + "/" + relative;
    if (path.size() > maxPathLength) {
        return fail("Path is too long ", path);
    }

    thread::ScopedLock const lock(folderLock);
    // The slash put in above guarantees that `rfind` finds one. Folders within the name become
    // part of this path.
    std::string const folder = path.substr(0, path.rfind('/'));
    if (Tizen::IsFailed(Tizen::Io::Directory::Create(folder, true))) {
        return fail("Failed to create folder ", folder);
    }
    using platform::Replacement;
    Replacement const outcome = platform::replaceFile(path, {static_cast<char const*>(data), size});
    return outcome == Replacement::Done ||
           fail(outcome == Replacement::NotOpened ? "Failed to open file for write "
                                                  : "Failed to write file ",
                path);
}

void clearCache() {
    thread::ScopedLock const lock(folderLock);
    Tizen::Io::Directory::Remove(getCacheFolder(), true);
}

} // namespace cache
