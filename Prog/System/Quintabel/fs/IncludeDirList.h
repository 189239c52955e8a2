#pragma once

#include <string>
#include <vector>

namespace fs {

/// The folders in which included files are looked for, in the order they were added.
class IncludeDirList {
public:
    static constexpr size_t capacity = 50;

    /// The folder's index, or -1 when the list is full.
    int AddDir(char const* dir);
    /// Null past the last.
    char const* Get(int index) const;
    void Clear() { _dirs.clear(); }

    /// Writes into `out`, which holds `ovsMaxPath` bytes, the first path under which `System` knows `name`.
    /// With a `tryPlain` of 1 the last resort is `name` itself.
    bool FindFile(char* out, char const* name, int tryPlain) const;

private:
    std::vector<std::string> _dirs;
};

} // namespace fs
