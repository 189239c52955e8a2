/*
 * Holds the settings that setup files share and hands them to a reader on request. ConfigureReader
 * works from the state at the time of the call, so settings must be in place before a reader is
 * configured. Files and data folders sit in maps under normalised keys, and storing and looking up
 * build the key with the same function, which is what makes lookups ignore case.
 */
#include "gsf2/SystemRoot.h"

#include "fs/FileTextReaderC.h"
#include "gsf2/GsfFile.h"
#include "ovs/Path.h"
#include "str/CString.h"

#include <algorithm>

namespace gsf2 {
namespace {

constexpr size_t maxFolderNameLength = 31;

/// By platform id, from 1.
constexpr char const* platformMacros[] = {"__PS2__", "__XBOX__",    "__PC__",      "__GCN__", "__PSP__",
                                          "__PSP__", "__NDS__",     "__XBOX360__", "__PS3__", "__WII__",
                                          "__IOS__", "__ANDROID__", "__TIZEN__"};

std::string lowerCase(std::string_view text) {
    std::string result(text);
    std::ranges::transform(result, result.begin(), str::toLower);
    return result;
}

std::string folderKey(std::string_view name) {
    return lowerCase(name.substr(0, maxFolderNameLength));
}

// `Data\Menu.gsf` and `data/menu.gsf` get the same key. Dots are not resolved, so
// `data/./menu.gsf` gets a different one.
std::string pathKey(char const* path) {
    std::string key = lowerCase(path);
    std::ranges::replace(key, '\\', '/');
    return key;
}

// Leaves one place for the terminator, so the result fits a buffer of ovsMaxPath characters. A
// longer path is cut without a report.
std::string cutPath(std::string_view path) {
    return std::string(path.substr(0, ovsMaxPath - 1));
}

std::string pragmaPath(char const* path, char const* currentFile) {
    return cutPath(path[0] == '.' ? pathBeside(currentFile, path) : path);
}

} // namespace

std::string pathBeside(char const* file, char const* path) {
    char folder[ovsMaxPath];
    char result[ovsMaxPath];
    return ovsPathGetDir(folder, file) && ovsPathCombine(result, folder[0] ? folder : nullptr, path) ? result
                                                                                                     : path;
}

bool SYSTEM_ROOT::ConfigureReader(fs::FILE_TEXT_READER_C& reader) const {
    reader.SetIncludeListener(includeListener);
    // Ids count from 1: 2 selects index 1, `__XBOX__`. An id outside 1 to 13 defines no platform
    // macro.
    if (platformId >= 1 && platformId <= std::ssize(platformMacros)) {
        reader.DefineMacro(platformMacros[platformId - 1], nullptr);
    }
    int argCount = 0;
    char const* value = nullptr;
    for (int i = 0; char const* const name = globalDefines.Get(i, &argCount, &value); ++i) {
        reader.DefineMacro(name, argCount, value);
    }
    for (int i = 0; char const* const folder = _includeDirs.Get(i); ++i) {
        if (!reader.AddIncludeDir(folder)) {
            return false;
        }
    }
    // Comes last, so that the macros and include folders are in place when the forced file is
    // included.
    return _forcedInclude.empty() || reader.IncludeFile(_forcedInclude.c_str());
}

void SYSTEM_ROOT::SetForceInclude(char const* path, char const* currentFile) {
    _forcedInclude = pragmaPath(path, currentFile);
}

bool SYSTEM_ROOT::AddIncludeDir(char const* path, char const* currentFile) {
    return path[0] != '$' && _includeDirs.AddDir(pragmaPath(path, currentFile).c_str()) >= 0;
}

void SYSTEM_ROOT::RegisterFile(GSF_FILE& file) {
    // A second file with the same key replaces the first.
    _files[pathKey(file.GetName())] = &file;
}

void SYSTEM_ROOT::UnregisterFile(GSF_FILE const& file) {
    // Matches the pointer and not the name, so a file that has since taken over the key stays
    // registered.
    std::erase_if(_files, [&](auto const& entry) { return entry.second == &file; });
}

GSF_FILE* SYSTEM_ROOT::FindFile(char const* path) const {
    auto const found = _files.find(pathKey(path));
    return found != _files.end() ? found->second : nullptr;
}

bool SYSTEM_ROOT::SetDataFolderRoot(char const* path) {
    if (!_dataFolderRoot.empty()) {
        return false;
    }
    _dataFolderRoot = cutPath(path);
    return true;
}

bool SYSTEM_ROOT::AddDataFolder(char const* name, char const* path) {
    // emplace keeps the first entry, so names that differ only after their 31st character collide
    // and the second is refused.
    return _dataFolders.emplace(folderKey(name), cutPath(path)).second;
}

char const* SYSTEM_ROOT::FindDataFolder(char const* name) const {
    auto const found = _dataFolders.find(folderKey(name));
    return found != _dataFolders.end() ? found->second.c_str() : nullptr;
}

} // namespace gsf2
