#pragma once

#include "cstl/ByteReader.h"
#include "sbf2/HdlImport.h"
#include "sbf2/LoaderClass.h"
#include "tests/support/data/DataFolder.h"
#include "tests/support/log/LogCapture.h"
#include "tools/builder/sbf/SbfBuilder.h"

#include <gmock/gmock.h>

namespace sbf2 {

/// Writes down each call with the text that is the entry's content. It refuses any version but 0.
class NoteImporter final : public HDL_IMPORT {
public:
    NoteImporter() : HDL_IMPORT("Note") {}

    bool OnLoadContent(ImportContent const& content) override {
        _note("+", content);
        lastEntry = content.entry;
        return content.version == 0;
    }

    void OnFileLoaded(ImportContent const& content) override { _note("=", content); }
    void OnFileUnloading(ImportContent const& content) override { _note("!", content); }
    void OnUnloadContent(ImportContent const& content) override { _note("-", content); }

    /// The calls since the last time.
    std::string takeCalls() { return std::exchange(_calls, {}); }

    EntryHandle lastEntry = 0;

private:
    void _note(char const* call, ImportContent const& content) {
        _calls.append(call).append(cstl::asText(content.data));
    }

    std::string _calls;
};

/// Steps until the loader has nothing more to do by itself.
inline SBF_RC finish(SBF_LOADER_FAST& loader, uint32_t budget = 1000) {
    SBF_RC status = loader.ProcessYield(budget);
    while (isUnderWay(status) && !loader.isStalled()) {
        status = loader.ProcessYield(budget);
    }
    return status;
}

class SbfLoader : public testing::Test {
protected:
    uint16_t addNote(std::string_view text, builder::SbfBuilder::Entry entry = {}) {
        entry.typeName = "note";
        return bundle.addEntry(entry, cstl::asBytes(text));
    }

    SBF_RC load() {
        bundle.writeTo(data.path(""));
        loader.LoadPrimarySBF(primaryPath);
        return finish(loader);
    }

    SBF_RC loadImage(std::span<std::byte const> image) {
        data.write("maps/a.sbf", builder::SbfBuilder::wrap(primaryPath, image));
        loader.LoadPrimarySBF(primaryPath);
        return finish(loader);
    }

    /// The importers' calls before the loader has nothing more to do by itself, and then gives `status`.
    std::string callsUntil(SBF_RC status) {
        EXPECT_EQ(finish(loader), status);
        return notes.takeCalls();
    }

    static constexpr char const* primaryPath = "/maps/a.sbf";

    support::DataFolder data;
    gmp::HandlerCollections handlers;
    cstl::ScopedSingleton<LOADER_CLASS> loaders{4};
    NoteImporter notes;
    builder::SbfBuilder bundle{primaryPath};
    SBF_LOADER_FAST loader;
};

} // namespace sbf2
