#pragma once

#include "platform/base/String.h"

#include <vector>

namespace Tizen::Io {

struct DirEntry {
    Base::String name;
    bool isDirectory = false;
};

/// A folder's listing. The static calls are safe on any thread.
class Directory {
public:
    /// A folder that exists already is a success.
    static result Create(Base::String const& path, bool createParents = false);
    static result Remove(Base::String const& path, bool recursive = false);

    /// Reads the folder.
    result Construct(Base::String const& path);
    /// In the order of their names, without "." and "..".
    std::vector<DirEntry> const& GetEntries() const { return _entries; }

private:
    std::vector<DirEntry> _entries;
};

} // namespace Tizen::Io
