#pragma once

#include "cstl/Singleton.h"
#include "datamng/FileRecord.h"

#include <string>

namespace datamng {

/// One record for each file name that has been mentioned. When there is no room for another, those go that
/// nothing refers to. Names compare like paths: without regard to case or to the kind of separator.
/// `datamng::init` creates the table. Main thread only.
class FileTable : public cstl::Singleton<FileTable> {
public:
    FileTable(char const* rootPrefix, uint32_t nodeCount);
    ~FileTable();

    /// The folder that loaders put in front of every name.
    void setRoot(char const* path);

    FileRecord* find(char const* name) const;

    /// Null, with an error logged, when the table is full.
    FileRecord* findOrAdd(char const* name);

    bool isLoaded(char const* name) const;

    /// Gives a name its data, or none. False when the table is full.
    bool setLoaded(char const* name, std::unique_ptr<SectionData> section);

    /// Makes `name`, which must have been mentioned before, stand for the data of `newName`, and loads that
    /// at once if asked to. False, with an error logged and nothing changed, for an unknown name, a full
    /// table or a cycle.
    bool replace(char const* name, char const* newName, bool loadNow);

    /// The root prefix followed by `name`. False, with `out` empty, when that doesn't fit.
    bool makeFullPath(char const* name, char* out, size_t size) const;

    /// What follows the root prefix in `path`, cut to fit. False when the prefix doesn't occur.
    bool makeRelativePath(char const* path, char* out, size_t size) const;

private:
    /// Null when there is no room.
    FileRecord* _add(char const* name);
    void _forgetUnused();
    FileRecord* const* _lowerBound(char const* name) const;

    mem::PoolPtr _nodePool;
    /// Sorted by name.
    cstl::ArrayPooled<FileRecord*> _records;
    /// Empty, or ending in '/'.
    std::string _rootPrefix;
};

} // namespace datamng
