/*
 * Tells what a path leads to and reads text files line by line through C's stdio.
 */
#include "platform/io/File.h"

#include "platform/io/Paths.h"

#include <cerrno>
#include <filesystem>

namespace Tizen::Io {

bool File::IsFileExist(Base::String const& path) {
    FileAttributes attributes;
    return !IsFailed(GetAttributes(path, attributes));
}

result File::GetAttributes(Base::String const& path, FileAttributes& attributes) {
    std::error_code error;
    auto const type = std::filesystem::status(platform::hostPath(path), error).type();
    attributes._isDirectory = type == std::filesystem::file_type::directory;
    // Tested before the error code, which may be set for a missing path too.
    if (type == std::filesystem::file_type::not_found) {
        return Result::FileNotFound;
    }
    return error ? Result::IoError : Result::Success;
}

result File::Construct(Base::String const& path, char const* mode) {
    FileAttributes attributes;
    GetAttributes(path, attributes);
    // On Linux fopen can open a folder for reading, and then only the reads would fail.
    if (attributes.IsDirectory()) {
        return Result::InvalidArgument;
    }
    _file.reset(std::fopen(platform::hostPath(path).c_str(), mode));
    if (!_file) {
        return errno == ENOENT ? Result::FileNotFound : Result::IoError;
    }
    return Result::Success;
}

result File::Read(Base::String& line) {
    if (!_file) {
        return Result::InvalidState;
    }
    std::string bytes;
    // The '\n' is stored before the loop ends, so an empty line still has one byte, and `bytes`
    // stays empty only at the end of the file or on an error. A last line without a line end is
    // returned like the others.
    for (int byte = 0; byte != '\n' && (byte = std::getc(_file.get())) != EOF;) {
        bytes += static_cast<char>(byte);
    }
    if (bytes.empty()) {
        return std::ferror(_file.get()) ? Result::IoError : Result::EndOfFile;
    }
    line = bytes;
    if (line.StartsWith(L"\uFEFF")) {
        line = line.SubString(1);
    }
    return Result::Success;
}

} // namespace Tizen::Io
