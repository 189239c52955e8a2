/*
 * Creates, removes and lists folders through std::filesystem; paths go through `hostPath` first,
 * and error codes become results in `toResult`.
 */
#include "platform/io/Directory.h"

#include "platform/io/Paths.h"

#include <algorithm>
#include <filesystem>

namespace Tizen::Io {
namespace {

namespace files = std::filesystem;

result toResult(std::error_code error) {
    if (!error) {
        return Result::Success;
    }
    return error == std::errc::no_such_file_or_directory ? Result::FileNotFound : Result::IoError;
}

} // namespace

result Directory::Create(Base::String const& path, bool createParents) {
    std::error_code error;
    if (createParents) {
        files::create_directories(platform::hostPath(path), error);
    } else {
        files::create_directory(platform::hostPath(path), error);
    }
    return toResult(error);
}

result Directory::Remove(Base::String const& path, bool recursive) {
    std::string const folder = platform::hostPath(path);
    std::error_code error;
    // Without this check a plain file of that name would be deleted too.
    if (!files::is_directory(folder, error)) {
        return Result::FileNotFound;
    }
    if (recursive) {
        files::remove_all(folder, error);
    } else {
        // Fails on a folder that isn't empty, which ends as `IoError`.
        files::remove(folder, error);
    }
    return toResult(error);
}

result Directory::Construct(Base::String const& path) {
    _entries.clear();
    std::error_code error;
    files::directory_iterator entry(platform::hostPath(path), error);
    for (; !error && entry != files::directory_iterator(); entry.increment(error)) {
        std::error_code ignored;
        _entries.push_back({entry->path().filename().string(), entry->is_directory(ignored)});
    }
    // The iterator promises no order. After an error in the middle, the entries read so far stay,
    // sorted, beside the failed result.
    std::ranges::sort(_entries, {}, [](DirEntry const& item) { return item.name.GetUnits(); });
    return toResult(error);
}

} // namespace Tizen::Io
