#pragma once

#include "sbf2/FileSet.h"

namespace sbf2 {

/// The life of one primary file: it is read, set up, served by a `FileSet`, and unloaded. Its handle owns it,
/// and `LOADER_CLASS` knows it while it lives.
class _SBF_LOADER_FAST_IMP {
public:
    /// The numbers appear in the log.
    enum Stage : unsigned { Idle, Start, Wait, SetUp, Loading, Ready, Unloading, Unloaded, Failed };

    _SBF_LOADER_FAST_IMP(SBF_LOADER_FAST& owner, std::string_view path, datamng::IAllocatorMap* allocatorMap);
    ~_SBF_LOADER_FAST_IMP();

    SBF_RC ProcessYield(uint32_t budgetMilliseconds);
    /// Success when there is nothing to unload.
    SBF_RC StartUnLoading();
    /// Importers may call the handle meanwhile, so this comes before the handle lets go.
    void unloadEntries();
    SBF_RC Request(FileSet::Request kind, int fileId);

    SBF_LOADER_FAST& owner() const { return _owner; }
    Stage stage() const { return _stage; }
    char const* path() const { return _path.c_str(); }
    /// Null until the tables are set up.
    FileSet* fileSet() const { return _fileSet.get(); }

private:
    SBF_RC _step(uint64_t deadline);
    SBF_RC _StartPrimaryLoading();
    SBF_RC _WaitPrimaryFile(uint64_t deadline);
    SBF_RC _setUp();
    SBF_RC _load(uint64_t deadline);
    SBF_RC _failIn(char const* step, char const* reason);

    SBF_LOADER_FAST& _owner;
    std::string _path;
    datamng::IAllocatorMap* _allocatorMap;
    Stage _stage = Start;
    /// Until the file set takes it over.
    std::unique_ptr<FileImage> _primary;
    std::optional<Header> _header;
    std::unique_ptr<FileSet> _fileSet;
};

} // namespace sbf2
