#pragma once

#include "cstl/ExclusiveBidirectionalList.h"
#include "fs/FileBinReader.h"
#include "sbf2/Status.h"

#include <span>
#include <string>

namespace sbf2 {

class SBF_LOADER_FAST;

/// One entry of a resource file, as its importer sees it during a call.
struct ImportContent {
    SBF_LOADER_FAST& loader;
    uint32_t version;
    /// Untrusted and writable. It stays in place from `OnLoadContent` until `OnUnloadContent`.
    std::span<std::byte> data;
    /// Covers exactly `data`, and stands at its start.
    fs::FILE_BIN_READER& reader;
    /// For `SBF_LOADER_FAST::SetEntryObject`.
    EntryHandle entry;
};

/// Turns the entries of one type into live objects. It is registered under that name for as long as it lives.
/// UI thread. Most importers hand `data` and `reader` to `datacompile::ext::sbf2::loadInPlace`, and later to
/// `destroyInPlace`.
class HDL_IMPORT : public cstl::ExclusiveBidirectionalList<HDL_IMPORT>::Item {
public:
    explicit HDL_IMPORT(char const* typeName);
    HDL_IMPORT(HDL_IMPORT const&) = delete;
    HDL_IMPORT& operator=(HDL_IMPORT const&) = delete;
    virtual ~HDL_IMPORT();

    char const* GetTypeName() const { return _typeName.c_str(); }

    /// False fails the whole loader, and the entry is never unloaded.
    virtual bool OnLoadContent(ImportContent const& content) = 0;
    /// All the requested entries of this entry's file have been imported.
    virtual void OnFileLoaded(ImportContent const&) {}
    virtual void OnUnloadContent(ImportContent const&) {}
    /// This entry's file is about to be unloaded on request.
    virtual void OnFileUnloading(ImportContent const&) {}
    /// The owner of a loader is about to let go of it.
    virtual void OnLoaderRelease(SBF_LOADER_FAST&) {}

private:
    std::string _typeName;
};

/// The importers that exist, in the order they were made.
class HDL_IMPORT_CLASS {
public:
    /// The first of this type name, in any case; or null.
    static HDL_IMPORT* Find(char const* typeName);
    static void NotifyLoaderRelease(SBF_LOADER_FAST& loader);
    /// This build has no profiler for importers.
    static void EnableProfiler(bool) {}
};

} // namespace sbf2
