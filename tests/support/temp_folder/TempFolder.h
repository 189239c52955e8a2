#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>

namespace support {

/// A fresh folder that is removed with all its contents at the end of the scope.
class TempFolder {
public:
    TempFolder();
    TempFolder(TempFolder const&) = delete;
    TempFolder& operator=(TempFolder const&) = delete;
    ~TempFolder();

    /// Absolute, without a trailing separator.
    std::string const& path() const { return _path; }
    /// The full path of `name`, which is relative to the folder whether or not it starts with '/'.
    std::string path(std::string_view name) const;

    /// Creates or replaces a file, and the folders on the way to it. Answers its full path.
    std::string write(std::string_view name, std::string_view contents) const;
    std::string write(std::string_view name, std::span<std::byte const> contents) const;

    /// Empty for a missing file.
    std::string read(std::string_view name) const;

private:
    std::string _path;
};

} // namespace support
