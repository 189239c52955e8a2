#pragma once

#include "cstl/WeakHandle.h"
#include "sbf2/FileImage.h"
#include "sbf2/Header.h"

#include <vector>

namespace sbf2 {

/// One of the files that a primary file lists. The first is the primary file itself.
struct FILE_INFO : cstl::HandleTarget<FILE_INFO> {
    /// In the order in which a file goes through them.
    enum State : uint8_t {
        NotLoaded,
        LoadRequested,
        Reading,
        /// In memory, with requested entries still to be imported.
        Importing,
        Loaded,
        UnloadRequested,
        /// The importers have been told.
        UnloadAnnounced,
        Unloading
    };

    /// Relative to the primary file's folder; empty for the primary file.
    std::string name;
    /// The import entries whose content it holds.
    std::vector<uint16_t> entries;
    /// The files that go when the last file that depends on them does.
    std::vector<uint8_t> dependencies;
    uint8_t dependentCount = 0;

    State state = NotLoaded;
    /// The dependencies whose counts its unloading has lowered.
    std::vector<uint8_t> releasedDependencies;
    /// From `Reading` to the end of `Unloading`.
    std::unique_ptr<FileImage> image;
};

/// One piece of content, and the name of its importer.
struct ImportEntry {
    /// The last three occur only where a file stores them, and fail whatever refers to the entry.
    enum State : uint8_t { Idle, Requested, Imported, Skipped, Failed, Cancelled };

    /// An entry that must be imported first.
    struct Reference {
        uint16_t entry;
        /// Something else has to request it.
        bool isWaitOnly;
    };

    /// Empty for the primary entry, which only lists what is loaded at the start.
    std::string typeName;
    uint32_t version = 0;
    uint8_t fileId = 0;
    uint32_t dataOffset = 0;
    uint32_t dataSize = 0;
    bool loadsWithFile = false;
    std::vector<Reference> references;

    State state = Idle;
    void* object = nullptr;
};

/// The two tables of a primary file, copied out of it. Every index in them is good, and no two contents
/// overlap; whether a content lies inside its file is known only once that is read.
struct Tables {
    /// Nothing, with the reason logged, for a damaged file.
    static std::optional<Tables> read(cstl::Bytes image, Header const& header);

    /// Logs when they don't.
    bool contentsFit(FILE_INFO const& file) const;

    EntryHandle handleOf(ImportEntry const& entry) const;
    /// Null for a handle of no entry.
    ImportEntry* find(EntryHandle handle);

    std::vector<FILE_INFO> files;
    std::vector<ImportEntry> entries;
    uint32_t primaryEntry = 0;
    EntryHandle firstHandle = 0;
};

} // namespace sbf2
