/*
 * Makes a uniquely named folder under the system's temporary one, resolves names inside it and
 * deletes it in the destructor; failing to make it or to write a file's contents aborts the test
 * program.
 */
#include "tests/support/temp_folder/TempFolder.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace support {
namespace {

[[noreturn]] void giveUp(std::string const& path) {
    std::perror(path.c_str());
    std::abort();
}

} // namespace

// mkdtemp replaces the six X's in place, so _path then holds the real name.
TempFolder::TempFolder() : _path(std::filesystem::temp_directory_path() / "velmora-XXXXXX") {
    if (!mkdtemp(_path.data())) {
        giveUp(_path);
    }
}

TempFolder::~TempFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(_path, ignored);
}

std::string TempFolder::path(std::string_view name) const {
    return _path + (name.starts_with('/') ? "" : "/") + std::string(name);
}

std::string TempFolder::write(std::string_view name, std::string_view contents) const {
    std::string const file = path(name);
    std::filesystem::create_directories(std::filesystem::path(file).parent_path());
    // Flushing before the check makes a full disk show up here, not unnoticed in the stream's
    // destructor.
    if (!(std::ofstream(file, std::ios::binary) << contents << std::flush)) {
        giveUp(file);
    }
    return file;
}

std::string TempFolder::write(std::string_view name, std::span<std::byte const> contents) const {
    // The size goes along, so zero bytes in the data are kept.
    return write(name, std::string_view(reinterpret_cast<char const*>(contents.data()), contents.size()));
}

std::string TempFolder::read(std::string_view name) const {
    std::ostringstream contents;
    contents << std::ifstream(path(name), std::ios::binary).rdbuf();
    return contents.str();
}

} // namespace support
