#pragma once

#include "fs/IncludeDirList.h"
#include "fs/MacroList.h"

#include <map>
#include <memory>

namespace fs {
class FILE_TEXT_READER_C;
class IncludeListener;
} // namespace fs

namespace gsf2 {

class GSF_FILE;

/// What several setup files share: the settings of their readers, their data folders, and the registry in
/// which Include directives find files. It must outlive the files. One thread at a time.
class SYSTEM_ROOT {
public:
    static std::unique_ptr<SYSTEM_ROOT> Make() { return std::make_unique<SYSTEM_ROOT>(); }

    /// Gives a reader the listener, the macros and the include folders, and starts it on the forced include.
    bool ConfigureReader(fs::FILE_TEXT_READER_C& reader) const;

    /// For both, a path that starts with a dot counts from the folder of `currentFile`.
    void SetForceInclude(char const* path, char const* currentFile);
    /// False for a path that starts with '$', and when the list is full.
    bool AddIncludeDir(char const* path, char const* currentFile);

    /// Lets Include directives find a file under its name. It stays the caller's, and leaves when it dies.
    void RegisterFile(GSF_FILE& file);
    void UnregisterFile(GSF_FILE const& file);
    /// Ignores case and the kind of separator.
    GSF_FILE* FindFile(char const* path) const;

    /// False when there is one already.
    bool SetDataFolderRoot(char const* path);
    char const* GetDataFolderRoot() const { return _dataFolderRoot.c_str(); }

    /// A folder's name counts by its first 31 characters, in any case. False when the name is taken.
    bool AddDataFolder(char const* name, char const* path);
    char const* FindDataFolder(char const* name) const;

    /// Selects the macro that names the platform, from 1 ("__PS2__") to 13 ("__TIZEN__"); 0 is none.
    int platformId = 0;
    fs::MacroList globalDefines;
    /// Not owned; may be null.
    fs::IncludeListener* includeListener = nullptr;

private:
    std::string _forcedInclude;
    fs::IncludeDirList _includeDirs;
    std::string _dataFolderRoot;
    std::map<std::string, std::string> _dataFolders;
    std::map<std::string, GSF_FILE*> _files;
};

/// `path` as seen from the folder of `file`; `path` itself when that can't be formed.
std::string pathBeside(char const* file, char const* path);

} // namespace gsf2
