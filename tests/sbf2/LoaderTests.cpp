/*
 * Drives the loader through whole lives of files and checks the importers' calls as one string,
 * where + is OnLoadContent, = OnFileLoaded, ! OnFileUnloading and - OnUnloadContent. The fixture
 * writes the bundle and loads the primary file; tests then ask for other files and step the loader
 * with ProcessYield(). Loads and unloads are carried out in those steps, so several tests place a
 * second request between two of them. takeCalls() empties the record, so an expected string covers
 * only what came since the last look.
 */
#include "mem/CreatePool.h"
#include "sbf2/Format.h"
#include "sbf2/Tables.h"
#include "sbf2/ext/SbfAllocatorMapOldStyle.h"
#include "tests/sbf2/LoaderFixture.h"

namespace sbf2 {
namespace {

TEST_F(SbfLoader, ImportsReferencesFirstAndUnloadsInReverse) {
    uint8_t const other = bundle.addFile("../common/b.sbf");
    // The primary entry has index 0, so the notes are 1 to 5 in the order they are added: "a"
    // refers to "b" as 3, and "b" to "c" as 4.
    addNote("a", {.references = {3, format::noReference}});
    addNote("unwanted", {.loadsWithFile = false});
    addNote("b", {.file = other, .loadsWithFile = false, .references = {4}});
    addNote("c", {.loadsWithFile = false});
    // No note refers to "d" and it does not load with its file, so only this brings it in;
    // "unwanted" has nothing of the kind.
    bundle.require(addNote("d", {.loadsWithFile = false}));

    ASSERT_EQ(load(), SBF_RC_SUCCESS);
    EXPECT_EQ(notes.takeCalls(), "+c+d+b=b+a=a=c=d");
    EXPECT_EQ(loader.FindFileName("../COMMON/b.sbf"), other);
    EXPECT_EQ(loader.IsLoaderIdle(), SBF_RC_SUCCESS);

    std::span<std::byte> content;
    ASSERT_TRUE(loader.GetEntryData(notes.lastEntry, content));
    EXPECT_EQ(cstl::asText(content), "a");
    // Eight bytes on is the middle of the entry, and one whole entry on is "unwanted", which was
    // not loaded.
    EXPECT_FALSE(loader.GetEntryData(notes.lastEntry + 8, content));
    EXPECT_FALSE(loader.GetEntryData(notes.lastEntry + format::importEntrySize, content));

    EXPECT_EQ(loader.UnloadPrimarySBF(), SBF_RC_IN_PROGRESS);
    EXPECT_EQ(loader.ProcessYield(0), SBF_RC_SUCCESS);
    // This is the table's order from the back, 5, 4, 3, 1, and not the order of import from the
    // back, which would be a, b, d, c.
    EXPECT_EQ(notes.takeCalls(), "-d-c-b-a");
    EXPECT_EQ(loader.IsPrimarySBFLoad(), SBF_RC_FAIL);
}

TEST_F(SbfLoader, ASpentBudgetImportsOneEntryACall) {
    for (char const* text : {"a", "b", "c"}) {
        addNote(text);
    }
    bundle.writeTo(data.path(""));
    loader.LoadPrimarySBF(primaryPath);
    // Even a budget of 0 has to get something done, or this loop would not end.
    while (isUnderWay(loader.ProcessYield(0))) {
        EXPECT_LE(std::ranges::count(notes.takeCalls(), '+'), 1);
    }
    EXPECT_EQ(loader.IsPrimarySBFLoad(), SBF_RC_SUCCESS);
}

TEST_F(SbfLoader, ADependencyGoesWithItsLastDependentEveryTime) {
    uint8_t const base = bundle.addFile("base.sbf");
    uint8_t const left = bundle.addFile("left.sbf", {base});
    uint8_t const right = bundle.addFile("right.sbf", {base});
    uint16_t const shared = addNote("B", {.file = base});
    addNote("l", {.file = left, .references = {shared}});
    addNote("r", {.file = right, .references = {shared}});
    ASSERT_EQ(load(), SBF_RC_SUCCESS);

    auto const callsAfter = [&](char const* command) {
        EXPECT_EQ(gmp::dispatchCommand(command), gmp::CMD_DONE);
        return callsUntil(SBF_RC_SUCCESS);
    };
    // Further rounds show that nothing is left over from the last unload that would keep base.sbf
    // in memory or out of it.
    for (int round = 0; round < 3; ++round) {
        EXPECT_EQ(callsAfter("LoadSbfFile LEFT.sbf 0"), "+B=B+l=l");
        EXPECT_EQ(callsAfter("LoadSbfFile right.sbf 0"), "+r=r");
        // "B" stays, as right.sbf still depends on base.sbf.
        EXPECT_EQ(callsAfter("UnLoadSbfFile left.sbf"), "!l-l");
        EXPECT_EQ(callsAfter("UnLoadSbfFile right.sbf"), "!r-r!B-B");
    }
    EXPECT_EQ(gmp::dispatchCommand("LoadSbfFile unknown.sbf 0"), gmp::CMD_FAILED);
    EXPECT_EQ(gmp::dispatchCommand("UnLoadSbfFile /maps/a.sbf"), gmp::CMD_FAILED);
    EXPECT_EQ(gmp::dispatchCommand("ImporterProfiler on"), gmp::CMD_DONE);
}

TEST_F(SbfLoader, AnEntryThatOnlyWaitsDoesNotHoldTheCallerUp) {
    uint8_t const other = bundle.addFile("b.sbf");
    uint16_t const awaited = addNote("b", {.file = other});
    // The flag makes "a" wait for "b" without asking for it, so the load stalls until the test
    // loads the other file.
    addNote("a", {.references = {static_cast<uint16_t>(awaited | format::waitOnlyFlag)}});
    EXPECT_EQ(load(), SBF_RC_IN_PROGRESS);
    EXPECT_EQ(loader.ProcessYield(UINT32_MAX), SBF_RC_IN_PROGRESS);
    EXPECT_EQ(notes.takeCalls(), "");

    loader.LoadSBFFile(other);
    EXPECT_EQ(callsUntil(SBF_RC_SUCCESS), "+b=b+a=a");
}

TEST_F(SbfLoader, AFileInMemoryImportsWhatIsAskedOfItLater) {
    uint8_t const library = bundle.addFile("lib.sbf");
    uint8_t const level = bundle.addFile("level.sbf");
    uint16_t const later = addNote("b", {.file = library, .loadsWithFile = false});
    addNote("c", {.file = library});
    addNote("a", {.file = level, .references = {later}});
    ASSERT_EQ(load(), SBF_RC_SUCCESS);
    loader.LoadSBFFile(library);
    EXPECT_EQ(callsUntil(SBF_RC_SUCCESS), "+c=c");
    loader.LoadSBFFile(level);
    // "b" was left out when the library loaded and is imported only now. The library then reports
    // its entries again, so "c" gets a second OnFileLoaded.
    EXPECT_EQ(callsUntil(SBF_RC_SUCCESS), "+b=b=c+a=a");
}

TEST_F(SbfLoader, ALaterRequestStopsALoadOrUnloadThatHasNotBegun) {
    uint8_t const base = bundle.addFile("base.sbf");
    uint8_t const level = bundle.addFile("level.sbf", {base});
    uint8_t const other = bundle.addFile("other.sbf");
    uint16_t const awaited = addNote("o", {.file = other});
    addNote("a", {.file = level, .references = {addNote("b", {.file = base})}});
    // This entry keeps base.sbf from finishing until "o" is there, which is why "b" gets no
    // OnFileLoaded in the first two loads below.
    addNote("w", {.file = base, .references = {static_cast<uint16_t>(awaited | format::waitOnlyFlag)}});
    ASSERT_EQ(load(), SBF_RC_SUCCESS);
    loader.LoadSBFFile(level);
    EXPECT_EQ(callsUntil(SBF_RC_IN_PROGRESS), "+b+a=a");

    // The load has to wait until "base", too, has gone.
    loader.UnLoadSBFFile(level);
    loader.LoadSBFFile(other);
    // In this state the load has not begun, so the request can still be taken back without a call
    // for "o".
    while (loader.GetFileInfo(other)->state != FILE_INFO::LoadRequested) {
        ASSERT_TRUE(isUnderWay(loader.ProcessYield(0)));
    }
    loader.UnLoadSBFFile(other);
    EXPECT_EQ(callsUntil(SBF_RC_SUCCESS), "!a-a!b-b");

    loader.LoadSBFFile(level);
    EXPECT_EQ(callsUntil(SBF_RC_IN_PROGRESS), "+b+a=a");
    loader.UnLoadSBFFile(level);
    // The unload of level.sbf would take base.sbf along, but this request comes before that has
    // begun, so "b" stays.
    loader.LoadSBFFile(base);
    EXPECT_EQ(callsUntil(SBF_RC_IN_PROGRESS), "!a-a");
    loader.LoadSBFFile(other);
    EXPECT_EQ(callsUntil(SBF_RC_SUCCESS), "+o=o+w=b=w");
}

TEST_F(SbfLoader, LoadsAFileAgainThatWasUnloadedBeforeItsImport) {
    uint8_t const library = bundle.addFile("lib.sbf");
    uint8_t const level = bundle.addFile("level.sbf", {library});
    uint16_t const shared = addNote("b", {.file = library, .loadsWithFile = false});
    addNote("a", {.file = level, .references = {shared}});
    // From 0 to 7 steps let the unload fall at different points of the load. "b" comes only
    // through the reference of "a", so the last load has to ask for it afresh.
    for (int steps = 0; steps < 8; ++steps) {
        ASSERT_EQ(load(), SBF_RC_SUCCESS);
        loader.LoadSBFFile(level);
        for (int i = 0; i < steps; ++i) {
            loader.ProcessYield(0);
        }
        loader.UnLoadSBFFile(level);
        EXPECT_EQ(finish(loader), SBF_RC_SUCCESS);
        notes.takeCalls();
        loader.LoadSBFFile(level);
        EXPECT_EQ(callsUntil(SBF_RC_SUCCESS), "+b=b+a=a") << steps;
    }
}

TEST_F(SbfLoader, FailsWhenWhatAnEntryNeedsIsUnloaded) {
    support::LogCapture log;
    uint8_t const library = bundle.addFile("lib.sbf");
    uint8_t const level = bundle.addFile("level.sbf", {library});
    uint16_t const shared = addNote("b", {.file = library, .loadsWithFile = false});
    addNote("a", {.file = level, .references = {shared}});
    for (bool const returnsInTime : {true, false}) {
        ASSERT_EQ(load(), SBF_RC_SUCCESS);
        loader.LoadSBFFile(level);
        loader.UnLoadSBFFile(library);
        // A request made earlier would only cancel the unload, so the test waits until it has
        // begun. If the library is asked for again, the level can still finish; otherwise it would
        // wait for ever, and the loader fails instead.
        while (loader.GetFileInfo(library)->state != FILE_INFO::Unloading) {
            loader.ProcessYield(0);
        }
        if (returnsInTime) {
            loader.LoadSBFFile(library);
        }
        EXPECT_EQ(finish(loader), returnsInTime ? SBF_RC_SUCCESS : SBF_RC_FAIL);
    }
    EXPECT_TRUE(log.contains(ovs::MSG_ERROR, "level.sbf waits for entries that are not going to be loaded"));
}

TEST_F(SbfLoader, ALaterRequestCancelsAnEarlierOneAndTheQueueIsBounded) {
    uint8_t const other = bundle.addFile("b.sbf");
    addNote("b", {.file = other});
    ASSERT_EQ(load(), SBF_RC_SUCCESS);
    // In turn: no valid id, the primary file, one past the last file, and the value for no file.
    for (int const fileId : {-1, 0, 2, noFile}) {
        EXPECT_EQ(loader.UnLoadSBFFile(fileId), SBF_RC_FAIL) << fileId;
    }
    // 198 loads and the unload make 199 waiting requests, and the next is refused. The unload came
    // last, so it cancels the loads and nothing is imported.
    for (int i = 0; i < 198; ++i) {
        ASSERT_EQ(loader.LoadSBFFile(other), SBF_RC_IN_PROGRESS);
    }
    EXPECT_EQ(loader.UnLoadSBFFile(other), SBF_RC_IN_PROGRESS);
    EXPECT_EQ(loader.LoadSBFFile(other), SBF_RC_FAIL);
    EXPECT_EQ(callsUntil(SBF_RC_SUCCESS), "");
}

TEST_F(SbfLoader, UnloadsFromEveryStage) {
    addNote("a");
    bundle.writeTo(data.path(""));
    for (int steps = 0; steps < 6; ++steps) {
        loader.LoadPrimarySBF(primaryPath);
        for (int i = 0; i < steps; ++i) {
            ASSERT_FALSE(isFailure(loader.ProcessYield(1000)));
        }
        // Before the first step there is nothing to take back, so the unload is done at once.
        EXPECT_EQ(loader.UnloadPrimarySBF(), steps == 0 ? SBF_RC_SUCCESS : SBF_RC_IN_PROGRESS);
        EXPECT_EQ(loader.ProcessYield(0), SBF_RC_SUCCESS);
        EXPECT_EQ(loader.GetPrimarySBFName(), nullptr) << steps;
        EXPECT_THAT(notes.takeCalls(), testing::AnyOf("", "+a=a-a"));
    }
}

TEST_F(SbfLoader, FailsOnceWithTheReason) {
    support::LogCapture log;
    auto const expectFailure = [&](SBF_RC status, char const* message) {
        EXPECT_EQ(status, SBF_RC_FAIL);
        EXPECT_TRUE(log.contains(ovs::MSG_ERROR, message)) << log.text();
        log.clear();
        // The failure stays, but its reason is logged just once.
        EXPECT_EQ(loader.ProcessYield(0), SBF_RC_FAIL);
        EXPECT_EQ(log.text(), "");
        bundle = builder::SbfBuilder(primaryPath);
    };
    loader.LoadPrimarySBF("/none.sbf");
    expectFailure(finish(loader), "ProcessYield(/none.sbf) error occure on stage #8 (prev #1)");

    bundle.addEntry({.typeName = "Stranger"});
    expectFailure(load(), "Importer [Stranger] not found");

    addNote("good");
    addNote("bad", {.version = 1});
    expectFailure(load(), "OnLoadContent() failed on importer note");
    loader.UnloadPrimarySBF();
    // "bad" refused its content, so it gets no OnUnloadContent.
    EXPECT_EQ(callsUntil(SBF_RC_SUCCESS), "+good+bad-good");

    bundle.require(addNote("longer than its file", {.file = bundle.addFile("b.sbf")}));
    // The note needs 20 bytes and this file has 5. loadImage() writes only the primary file, so
    // the short one stays in place.
    data.write("maps/b.sbf", builder::SbfBuilder::wrap("/maps/b.sbf", cstl::asBytes("short")));
    expectFailure(loadImage(bundle.image(0)), "_CheckFileQueue(): File b.sbf: loading error");
}

TEST_F(SbfLoader, RefusesASecondCopyOfAFile) {
    addNote("a");
    bundle.writeTo(data.path(""));
    for (int const headStart : {1, 10}) {
        support::LogCapture log;
        SBF_LOADER_FAST first;
        SBF_LOADER_FAST second;
        first.LoadPrimarySBF(primaryPath);
        second.LoadPrimarySBF(primaryPath);
        for (int i = 0; i < headStart; ++i) {
            first.ProcessYield(1000);
        }
        second.ProcessYield(0);
        EXPECT_EQ(finish(first), SBF_RC_SUCCESS);
        EXPECT_EQ(finish(second), SBF_RC_FAIL);
        EXPECT_TRUE(log.contains("Gentelmen!")) << log.text();
    }
}

TEST_F(SbfLoader, TheRegistryKnowsLoadersWithoutOwningThem) {
    bundle.addFile("b.sbf");
    ASSERT_EQ(load(), SBF_RC_SUCCESS);
    uint8_t fileId = 7;
    EXPECT_EQ(loaders->FindLoader("b.sbf", fileId, LOADER_CLASS::ByPrimaryPath), nullptr);
    // A search that finds nothing leaves the id as it was.
    EXPECT_EQ(fileId, 7);
    EXPECT_EQ(loaders->FindLoader("B.sbf", fileId), &loader);
    EXPECT_EQ(fileId, 1);

    LOADER_CLASS::destroyInstance();
    // The loader outlives the registry and still knows its two files.
    EXPECT_EQ(loader.GetFileCount(), 2);
}

TEST_F(SbfLoader, TheOldStyleMapGivesEachFileItsPool) {
    support::LogCapture log;
    mem::PoolPtr pool;
    mem::createBufferPool(pool, "file", 4096, mem::defaultPool(), true);
    ext::SbfAllocatorMapOldStyle map;
    map.setPool(2, pool);
    // Without the flag the number does not select a file's pool, and the default pool is given.
    EXPECT_TRUE(map.getPool(map.fileFlag | 2) == pool);
    EXPECT_TRUE(map.getPool(2) == mem::defaultPool());
    EXPECT_FALSE(map.getPool(map.fileFlag | 3));
    EXPECT_TRUE(log.contains("no memory provider is set for sbf file num: 3"));
}

} // namespace
} // namespace sbf2
