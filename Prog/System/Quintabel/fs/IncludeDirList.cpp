/*
 * Keeps a short list of folders and tries a file name against them in order, asking `System`
 * whether the path exists.
 */
#include "fs/IncludeDirList.h"

#include "fs/System.h"
#include "ovs/Path.h"
#include "str/CString.h"

namespace fs {

int IncludeDirList::AddDir(char const* dir) {
    if (!dir || _dirs.size() == capacity) {
        return -1;
    }
    _dirs.emplace_back(dir);
    return static_cast<int>(_dirs.size()) - 1;
}

char const* IncludeDirList::Get(int index) const {
    return index >= 0 && index < std::ssize(_dirs) ? _dirs[index].c_str() : nullptr;
}

bool IncludeDirList::FindFile(char* out, char const* name, int tryPlain) const {
    auto const existsIn = [&](char const* dir) {
        // A path that cannot be built counts as not found, and the next folder is tried. Each try
        // writes into `out`, so its content means nothing after a false answer.
        return str::snprintf(out, ovsMaxPath, "%s", dir) >= 0 && ovsPathApplyRelative(out, name) &&
               System::IsFileExist(out) == FS_ERROR_NONE;
    };
    for (std::string const& dir : _dirs) {
        if (existsIn(dir.c_str())) {
            return true;
        }
    }
    return tryPlain == 1 && str::snprintf(out, ovsMaxPath, "%s", name) >= 0 &&
           System::IsFileExist(out) == FS_ERROR_NONE;
}

} // namespace fs
