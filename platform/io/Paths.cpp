#include "platform/io/Paths.h"

#include "platform/host/Environment.h"

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <unistd.h>

namespace platform {

std::string hostPath(Tizen::Base::String const& path) {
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
    std::ostringstream contents;
    contents << file.rdbuf();
    return std::move(contents).str();
}

Replacement replaceFile(std::string const& path, std::string_view contents) {
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);

    // Two copies of a program may share one data folder.
    std::string const draftPath = path + "." + std::to_string(getpid()) + ".new";
    std::FILE* draft = std::fopen(draftPath.c_str(), "wbe");
    if (!draft) {
        return Replacement::NotOpened;
    }
    bool const written = (contents.empty() || std::fwrite(contents.data(), contents.size(), 1, draft) == 1) &&
                         std::fflush(draft) == 0 && fsync(fileno(draft)) == 0;
    if (std::fclose(draft) == 0 && written && std::rename(draftPath.c_str(), path.c_str()) == 0) {
        return Replacement::Done;
    }
    std::remove(draftPath.c_str());
    return Replacement::NotWritten;
}

} // namespace platform
