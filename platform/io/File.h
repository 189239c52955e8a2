#pragma once

#include "platform/base/String.h"

#include <cstdio>
#include <memory>

namespace Tizen::Io {

class FileAttributes {
public:
    bool IsDirectory() const { return _isDirectory; }

private:
    friend class File;
    bool _isDirectory = false;
};

/// An open text file. The static calls are safe on any thread.
class File {
public:
    static bool IsFileExist(Base::String const& path);
    /// `FileNotFound` when nothing has that path.
    static result GetAttributes(Base::String const& path, FileAttributes& attributes);

    /// `mode` is one of fopen's.
    result Construct(Base::String const& path, char const* mode);
    /// The next line of UTF-8 with its line end, or `EndOfFile`. A byte order mark is dropped.
    result Read(Base::String& line);

private:
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> _file{nullptr, std::fclose};
};

} // namespace Tizen::Io
