/*
 * Translates platform paths to host paths, and reads and replaces whole files. `replaceFile`
 * writes a draft beside the target and renames it over the old file once the contents are on the
 * disk. A draft's name carries its process number, by which `removeAbandonedDrafts` tells those of
 * dead processes from those still being written.
 */
#include "platform/io/Paths.h"

#include "platform/base/Parsing.h"
#include "platform/host/Environment.h"

#include <cerrno>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <unistd.h>

namespace platform {
namespace {

/// A process that was killed while it replaced `file` has left its draft, called <file>.<process>.new.
void removeAbandonedDrafts(std::filesystem::path const& file) {
    std::string const start = file.filename().string() + ".";
    std::error_code error;
    std::filesystem::directory_iterator entry(file.parent_path(), error);
    for (; !error && entry != std::filesystem::directory_iterator(); entry.increment(error)) {
        std::string const name = entry->path().filename();
        if (!name.starts_with(start)) {
            continue;
        }
        std::string_view rest = std::string_view(name).substr(start.size());
        // For the file "save.ini" and the draft "save.ini.4711.new", `process` is 4711 and `rest`
        // ends up as "new".
        auto const process = parseNumber<pid_t>(takeUntil(rest, "."));
        // Signal 0 only asks whether the process exists. Another errno, such as EPERM, doesn't
        // prove it gone, so the draft stays.
        if (process && rest == "new" && kill(*process, 0) != 0 && errno == ESRCH) {
            std::remove(entry->path().c_str());
        }
    }
}

} // namespace

std::string hostPath(Tizen::Base::String const& path) {
    // With the root "/app/", "/Home/a.txt" becomes "/app/data/a.txt", so the root has to end with
    // a slash. Other paths pass unchanged.
    constexpr std::pair<std::string_view, char const*> aliases[] = {{"/Home/", "data/"}, {"/Res/", "res/"}};
    std::string text = path.ToUtf8();
    for (auto const& [alias, folder] : aliases) {
        if (text.starts_with(alias)) {
            return environment::appRoot() + folder + text.substr(alias.size());
        }
    }
    return text;
}

std::optional<std::string> readWholeFile(std::string const& path) {
    std::error_code ignored;
    if (std::filesystem::is_directory(path, ignored)) {
        return std::nullopt;
    }
    std::ifstream file(path, std::ios::binary);
    if (!file) {
        return std::nullopt;
    }
    std::string contents;
    char block[16384];
    // A short last block fails the read, but its bytes still count: 20000 bytes come as 16384 and
    // then 3616.
    while (file.read(block, sizeof block) || file.gcount() > 0) {
        contents.append(block, file.gcount());
    }
    return file.bad() ? std::nullopt : std::optional(std::move(contents));
}

Replacement replaceFile(std::string const& path, std::string_view contents) {
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
    removeAbandonedDrafts(path);

    // Two copies of a program may share one data folder.
    std::string const draftPath = path + "." + std::to_string(getpid()) + ".new";
    std::FILE* draft = std::fopen(draftPath.c_str(), "wbe");
    if (!draft) {
        return Replacement::NotOpened;
    }
    // fwrite returns 0 for a size of 0, so empty contents skip it. The fsync must come before the
    // rename, or a crash could leave the file's name on data that never reached the disk.
    bool const written = (contents.empty() || std::fwrite(contents.data(), contents.size(), 1, draft) == 1) &&
                         std::fflush(draft) == 0 && fsync(fileno(draft)) == 0;
    // fclose stands first, so that the draft is closed even when writing it failed.
    if (std::fclose(draft) == 0 && written && std::rename(draftPath.c_str(), path.c_str()) == 0) {
        return Replacement::Done;
    }
    std::remove(draftPath.c_str());
    return Replacement::NotWritten;
}

} // namespace platform
