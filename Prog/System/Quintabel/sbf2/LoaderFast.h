#pragma once

#include "cstl/WeakHandle.h"
#include "sbf2/Status.h"

#include <memory>
#include <span>

namespace datamng {
class IAllocatorMap;
}

namespace sbf2 {

class _SBF_LOADER_FAST_IMP;
class FileSet;
struct FILE_INFO;

/// Loads one primary resource file and, on request, the files that it lists, in steps of bounded time. What
/// is still loaded goes with the handle. UI thread.
///
///     loader.LoadPrimarySBF("/maps/arena.sbf");
///     ...
///     if (!isUnderWay(loader.ProcessYield(2))) { ... }    // once a frame
class SBF_LOADER_FAST : public cstl::HandleTarget<SBF_LOADER_FAST> {
public:
    /// The map chooses the pools that files are read into; null stands for the default one.
    explicit SBF_LOADER_FAST(datamng::IAllocatorMap* allocatorMap = nullptr);
    ~SBF_LOADER_FAST();

    /// Drops what the handle held, unless the path is null. The work is done by `ProcessYield`.
    SBF_RC LoadPrimarySBF(char const* path);
    /// When that gives "in progress", the next `ProcessYield` empties the handle.
    SBF_RC UnloadPrimarySBF();
    /// Overruns the budget by at most one import. After a failure it goes on failing until the file is
    /// unloaded.
    SBF_RC ProcessYield(uint32_t budgetMilliseconds);

    /// Queue a request. The primary file, whose id is 0, can't be unloaded this way.
    SBF_RC LoadSBFFile(int fileId);
    SBF_RC UnLoadSBFFile(int fileId);

    /// Success once the tables are set up; failure for an empty handle.
    SBF_RC IsPrimarySBFLoad() const;
    SBF_RC IsLoaderIdle() const;
    bool isParseQueueEmpty() const;
    /// Entries are waiting for others that nothing has requested, so stepping alone will never finish.
    bool isStalled() const;

    /// Null for an empty handle.
    char const* GetPrimarySBFName() const;
    int GetFileCount() const;
    /// Null outside the table.
    FILE_INFO const* GetFileInfo(int fileId) const;
    /// Ignores case; `noFile` when there is none.
    int FindFileName(char const* name) const;

    /// For importers. These ignore a handle that designates no entry.
    void SetEntryObject(EntryHandle entry, void* object);
    void* GetEntryObject(EntryHandle entry) const;
    /// False unless the entry is imported.
    bool GetEntryData(EntryHandle entry, std::span<std::byte>& data) const;

private:
    FileSet* _fileSet() const;
    void _clear();

    datamng::IAllocatorMap* _allocatorMap;
    std::unique_ptr<_SBF_LOADER_FAST_IMP> _imp;
};

} // namespace sbf2
