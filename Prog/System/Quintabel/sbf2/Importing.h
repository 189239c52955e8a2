#pragma once

#include "sbf2/HdlImport.h"
#include "sbf2/Tables.h"

namespace sbf2 {

/// Hands the entries of a loader's files to their importers.
class Importing {
public:
    Importing(SBF_LOADER_FAST& loader, Tables& tables);

    /// Imports the file's first requested entry whose references are all there, and gives "in progress". When
    /// there is none: "pending" if an entry is waiting, or else success.
    SBF_RC importNext(FILE_INFO const& file);
    /// Whether any entry of the file is still to be imported.
    bool hasRequests(FILE_INFO const& file) const;
    /// Whether a requested entry waits for one that something else has to request, and nothing has yet.
    bool awaitsOtherRequests() const;

    /// Tells the importer of each imported entry.
    void notify(FILE_INFO const& file, void (HDL_IMPORT::*notice)(ImportContent const&));

    /// Both go from the last entry to the first, and also withdraw the requests for those not imported yet.
    void unload(FILE_INFO const& file);
    void unloadAll();

    /// Of an entry whose file is in memory.
    std::span<std::byte> dataOf(ImportEntry const& entry) const;

private:
    SBF_RC _checkReferences(ImportEntry const& entry) const;
    bool _import(ImportEntry& entry);
    void _unload(ImportEntry& entry);
    void _notify(ImportEntry const& entry, void (HDL_IMPORT::*notice)(ImportContent const&));
    ImportContent _contentOf(ImportEntry const& entry);

    SBF_LOADER_FAST& _loader;
    Tables& _tables;
    fs::Closing<fs::FILE_BIN_READER> _reader;
};

} // namespace sbf2
